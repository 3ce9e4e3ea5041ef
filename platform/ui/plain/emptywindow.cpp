// An empty window of the toolkit; ends when it is on the screen. benchmark_start compares the program with it.
#include <QApplication>
#include <QWidget>
#include <unistd.h>

struct Window : QWidget {
    void paintEvent(QPaintEvent*) override { _exit(0); }
};
int main(int count, char** arguments) {
    QApplication app(count, arguments);
    Window window;
    window.resize(740, 540);
    window.show();
    return QApplication::exec();
}
