// The rows of both views in which the user chooses a file's type, delimiter and name.
#pragma once
#include "client/logging/files/logfile.h"
#include "platform/base/registry.h"
#include "platform/ui/layout.h"

namespace FileChoiceRows {
enum Id : int {
    FileName = 1006,
    Browse = 1007,
    TxtButton = 1019,  // settings keep a file type as its button's number
    CsvButton = 1020,
    DifButton = 1021,
    DelimiterLabel = 1027,
    Delimiter = 1028,
    TypeDescription = 1468,
};
}
namespace OverwriteDialog {
enum Id : int { Prompt = 2152, OverwriteButton = 2156, AppendButton = 2157 };
}

inline constexpr Line kFileChoiceLines[] = {
    Row(Ctl<CRadioButton>(FileChoiceRows::TxtButton, L".txt"), Ctl<CRadioButton>(FileChoiceRows::CsvButton, L".csv"),
        Ctl<CRadioButton>(FileChoiceRows::DifButton, L".dif"), {FileChoiceRows::TypeDescription},
        {FileChoiceRows::DelimiterLabel}, Ctl<CComboBox>(FileChoiceRows::Delimiter, L"", Editable | Narrow)),
    Below(),
    Row(Ctl<CButton>(FileChoiceRows::Browse, L"..."), Ctl<CEdit>(FileChoiceRows::FileName, L"", Wide | Note)),
};

class FileChoice {
public:
    enum Dialog { OpenDialog, SaveDialog };  ///< behind "..."
    FileChoice(CWnd& view, Dialog dialog) : m_view(view), m_dialog(dialog) {}
    bool OnMessage(MSG&);

    struct Settings {
        int type;                 ///< its button's number
        CString name, delimiter;  ///< "<tab>" for a tab
    };
    Settings Get() const;
    void Set(const Settings&);  ///< the name gets the type's extension
    void ReadProfile(const CString& section);
    std::vector<CRegKey::Value> GetProfile() const;
    void Enable(bool);

    CString GetPath() const;  ///< a name without a folder lies in the user's documents
    enum class Answer { NoFile, Overwrite, Append, Cancel };
    Answer AskAboutFile();  ///< Cancel also when the view has gone meanwhile
    enum class Mode { Append, Overwrite, Draft };
    std::unique_ptr<CLogFile> Open(Mode);  ///< null: the user has been told

private:
    void OnFileType();
    void OnBrowse();
    CWnd& m_view;
    const Dialog m_dialog;
};

CString InDocuments(const CString& name);
void Complain(const CString& text);  ///< in a message box
