// The base of the groups that calibrate the sensor.
#pragma once
#include "catalogue/variables.h"
#include "client/device/delivery/messages.h"
#include "client/hart/calibration/calibrationgroup.h"
#include "client/views/calibration/sensor/calibration.h"
#include <algorithm>

template <class Kind>
class HartSensorGroup : public HartCalibrationGroup<Kind> {
public:
    // The caller's flag is dropped: these groups start with false, whatever was asked for.
    DWORD Start(HWND window, bool) override { return QorGroup::Start(window, false); }
    /// Without a subscription the refresh brings everything, and shows each answer as it comes: first the status, so
    /// that the constant is read after it.
    DWORD ReadSpecialData() override {
        DWORD result = 0;
        for (HartCommand* command : UnscannedCommands()) {
            // While a calibration runs, settled values that are already good are skipped, which
            // leaves more of the line to the status and the live values. Before the first good
            // answer they are still read.
            if (IsRunning() && std::ranges::count(m_settled, command) && HasValues(*command)) continue;
            const DWORD r = this->ask(*command, {});
            // A suspended read ends the round at once. After another failure the remaining
            // commands are still asked, and the first failure is kept.
            if (r == QOR_S_READ_SUSPENDED) return r;
            if (!result) result = r;
            PostMessage(this->GetWindow(), WM_DATA_ARRIVED, 0, this->GetNumber());
        }
        const DWORD rest = Kind::ReadSpecialData();
        // The first failure outweighs the result of the rest, unless the rest was suspended, which
        // the caller must learn.
        return result && rest != QOR_S_READ_SUSPENDED ? result : rest;
    }

protected:
    using Commands = std::vector<HartCommand*>;
    void BindLights() {
        // Without this light IsRunning finds no item and says false, so nothing is skipped on a
        // Wend.
        if (!Session().GetTransmitter()->Is("Wend")) this->BindBit(Alarm::A104, CalibrationControls::InProgress);
        this->BindBit(Alarm::A010, CalibrationControls::Failure);
    }
    void BindDensity() {
        this->bind(m_vars["sfpDataValue0"], {CalibrationControls::Density});
        this->bind(m_vars["byUnitsCode0"], {CalibrationControls::DensityUnit}, ShowUnitCode{L"DensityUnit"});
        // Slot 0 is the one shown; the other three repeat it.
        this->refresh(m_vars, {Variable::Density, Variable::Density, Variable::Density, Variable::Density});
    }
    /// For a command whose first field guards it: that must hold the final assembly number.
    DWORD ExecuteGuarded(HartCommand& command, Arguments rest = {}) {
        // The items must exist before the number can be taken from them by name. It is read for
        // every call, so a number changed in the meantime doesn't spoil the guard.
        if (const DWORD r = m_assembly.AddItems()) return r;
        if (const DWORD r = m_assembly.Read()) return r;
        rest.insert(rest.begin(), m_assembly["dwFinalAssyNumber"]);
        return this->execute(command, rest);
    }

    C033_ReadTransmitterVars m_vars{*this};
    Commands m_settled;  ///< what doesn't change while a calibration runs

private:
    // Also true for a command without items.
    static bool HasValues(const HartCommand& command) {
        return std::ranges::all_of(command.GetItems(), &ClientSideItem::HasGoodValue);
    }
    bool IsRunning() const {
        const ClientSideItem* item = this->FindItemByControl(CalibrationControls::InProgress);
        // An item without a good value counts as not running. With mask 8, a status of 10 gives 8
        // and means running, a status of 5 gives 0.
        return item && item->HasGoodValue() && DWORD(QorGroup::ValueOf(item, 0)) & item->ShownBy<ShowStatusBit>()->mask;
    }
    // Lists each polled command that feeds a control once, and nothing if the group is meant to be
    // active.
    Commands UnscannedCommands() const {
        if (this->IsMeantToBeActive()) return {};
        Commands all;
        const auto add = [&](const ClientSideItem* item) {
            HartCommand* command = item && !item->controls.empty() ? item->command : nullptr;
            if (command && command->IsPolled() && !std::ranges::count(all, command)) all.push_back(command);
        };
        // Added first, so that the status is asked before the values.
        add(this->FindItemByControl(CalibrationControls::Failure));
        for (const auto& item : this->GetItems()) add(item.get());
        // Moves settled commands to the end and keeps the order otherwise: status, constants,
        // density becomes status, density, constants.
        std::ranges::stable_partition(all, [&](HartCommand* c) { return !std::ranges::count(m_settled, c); });
        return all;
    }

    C016_ReadFinalAssyNumber m_assembly{*this};
};
