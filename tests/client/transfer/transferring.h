// A technician who saves and sends configurations through the dialog.
#pragma once
#include "client/transfer/filter.h"
#include "tests/client/transfer/scratch.h"
#include "tests/client/views/technician.h"
#include <functional>
#include <map>

class Transferring : public Technician {
protected:
    using Lines = std::vector<std::string>;
    using Settings = std::map<std::string, std::string>;
    using During = std::function<void(Screen)>;  ///< between the start and the end
    static constexpr TransferOptions kAllBoxes{true, true, true};

    Transferring();
    ~Transferring() override;
    void ConnectOver(bool hart, TransmitterSettings);
    void ChangeOverTo(bool hart);

    // They answer the error log's lines.
    Lines Save(const std::string& name, During = {});
    Lines Send(const std::string& name, TransferOptions boxes = {}, During = {});
    Lines SendLines(const std::string& lines, TransferOptions boxes = {});  ///< under the right header
    Lines SendWithoutNotes(const std::string& name);  ///< the question about them is left to AnswerMessages
    CString SendAndDecline(const std::string& name);  ///< answers the question before the write
    Settings SettingsIn(const std::string& name) const;

    Scratch files;
    CString lastCount;  ///< "120 of 120."
    struct {
        std::chrono::duration<double, std::milli> time;
        int requests, characters;
    } lastRun = {};  ///< from the click on OK until it is enabled again

private:
    Lines Run(int command, const std::string& name, TransferOptions, During);
};
