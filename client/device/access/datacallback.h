// The sink through which the server reports a group's values. It copies and returns: the server's thread waits.
#pragma once
#include "client/device/delivery/requestqueue.h"
#include "platform/com/opc.h"

class OPCDataCallback : public ComObject, public IOPCDataCallback {
public:
    OPCDataCallback(int group, HWND window);
    /// Waits for a call under way; later ones are dropped. The server may keep the object longer than its group lives.
    void Detach();

    HRESULT OnDataChange(DWORD, OPCHANDLE, HRESULT, HRESULT, std::span<const OPCHANDLE> clientItems,
                         std::span<const VARIANT> values, std::span<const WORD> qualities,
                         std::span<const FILETIME> timeStamps, std::span<const HRESULT> errors) override;
    HRESULT OnReadComplete(DWORD, OPCHANDLE, HRESULT, HRESULT, std::span<const OPCHANDLE> clientItems,
                           std::span<const VARIANT> values, std::span<const WORD> qualities,
                           std::span<const FILETIME> timeStamps, std::span<const HRESULT> errors) override;
    HRESULT OnWriteComplete(DWORD, OPCHANDLE, HRESULT, std::span<const OPCHANDLE>, std::span<const HRESULT>) override {
        return S_OK;
    }
    HRESULT OnCancelComplete(DWORD, OPCHANDLE) override { return S_OK; }

private:
    void Pass(std::unique_ptr<ServerData>);
    const int m_group;
    const HWND m_window;
};

/// The items never hold VT_R8: a 32-bit whole number that the server serves as one becomes VT_UI4.
void WholeNumberFromDouble(VARIANT&);
