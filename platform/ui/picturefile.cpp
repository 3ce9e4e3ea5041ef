/*
 * Lets a callback draw into an image in memory, then encodes that into a QSaveFile, which replaces
 * the target only at commit.
 */
#include "platform/ui/picturefile.h"
#include <QImage>
#include <QPainter>
#include <QSaveFile>

bool SaveDrawing(const std::filesystem::path& path, CPoint size, const std::function<void(CDC&)>& draw) {
    QImage image(size.x, size.y, QImage::Format_RGB32);
    image.fill(Qt::white);
    {
        // The painter must end before the image is saved.
        QPainter painter(&image);
        CDC dc(painter, {0, 0, size.x, size.y});
        draw(dc);
    }
    const std::string ending = path.extension().string();
    QSaveFile file(QString::fromStdString(path.string()));
    return !ending.empty() && file.open(QIODevice::WriteOnly) && image.save(&file, ending.c_str() + 1, 95) &&
           file.commit();
}
