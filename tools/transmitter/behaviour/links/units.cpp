// Units and sensor limits over HART. Most commands only name the unit that their value is in; few can change it.
#include "catalogue/units.h"
#include "tools/transmitter/behaviour/behaviour.h"

namespace simulated {
namespace {
// Answers which unit a HART value is in, and which limits a sensor has. A unit normally isn't
// stored with its field: the field leads to a variable, directly or through another field that
// chooses it, and the unit is looked up from that variable at each read. Fields set up by Change
// pass a written code on to the variable. Those set up by Show or ShowCode only note it, and Pass
// later compares it with the unit in force and reports a difference in state.strangeUnits. The
// unit order can detach such a field from its variable.
class UnitLinks : public Behaviour {
public:
    explicit UnitLinks(State& s) : Behaviour(s) {
        // These are stored settings, so plain joins do. The special unit names exist in lengths of
        // 8 and 4 characters over HART, and both lengths lead to the same Str8 register.
        memory.Join({
            {"byBaseMassFlowUnitsCode", "wnc40132_BaseMassUnit"},
            {"byBaseMassTimeUnitsCode", "wnc40133_BaseTimeUnitForSpecialMassUnit"},
            {"sfpSpecialMassFlowUnitsConversion", "sfp40237_SpecialMassUnitConversionFactor"},
            {"strSpecialMassFlowUnitsString_Str8", "str40052_SpecialMassFlowUnit_Str8"},
            {"strSpecialMassFlowUnitsString_Str4", "str40052_SpecialMassFlowUnit_Str8"},
            {"strSpecialMassTotalString_Str8", "str40056_SpecialMassTotalOrInventUnit_Str8"},
            {"strSpecialMassTotalString_Str4", "str40056_SpecialMassTotalOrInventUnit_Str8"},
            {"byBaseVolumeFlowUnitsCode", "wnc40134_BaseVolumeUnit"},
            {"byBaseVolumeTimeUnitsCode", "wnc40135_BaseTimeUnitForSpecialVolumeUnit"},
            {"sfpSpecialVolumeFlowUnitsConversion", "sfp40239_SpecialVolumeUnitConversionFactor"},
            {"strSpecialVolumeFlowUnitsString_Str8", "str40060_SpecialVolumeFlowUnit_Str8"},
            {"strSpecialVolumeFlowUnitsString_Str4", "str40060_SpecialVolumeFlowUnit_Str8"},
            {"strSpecialVolumeTotalString_Str8", "str40064_SpecialVolumeTotalOrInventUnit_Str8"},
            {"strSpecialVolumeTotalString_Str4", "str40064_SpecialVolumeTotalOrInventUnit_Str8"},
            {"byGSVFlowUnitsCode", "wnc42601_GSVFlowRateUnitCode"},
            {"byGSVTotalAndInventUnitsCode", "wnc42602_GSVTotalOrInventUnitCode"},
            {"byBaseGSVFlowUnitsCode", "wnc42603_BaseGSVUnit"},
            {"byBaseGSVTimeUnitsCode", "wnc42604_BaseTimeUnitForSpecialGSVUnit"},
            {"sfpSpecialGSVFlowUnitsConversion", "sfp42605_SpecialGSVUnitConversionFactor"},
            {"strSpecialGSVFlowUnitsString_Str8", "str42607_SpecialGSVFlowUnit_Str8"},
            {"strSpecialGSVTotalString_Str8", "str42611_SpecialGSVTotalOrInventUnit_Str8"},
            {"FrequencyInput byFlowRateFactorUnitsCode", "wnc41221_FrequencyInputUnitCode"},
            {"byMeasuredLowFlowCutoffUnits", "wnc40039_StdOrSpclMassFlowRateUnitCode"},
        });
        // The selector is itself the variable's code, so no lookup is needed. This field and
        // byPVUnitsCode are the two that change a variable's unit here.
        Change("byVarCode=* byUnitsCode", [](int code) { return code; });
        Change("byPVUnitsCode", ChosenBy("byPVCode"));
        // On these two types the field is a register of its own, the volume flow unit, and can be
        // written through the join. Elsewhere it shows the unit of the tertiary variable and a
        // write is merely compared.
        if (state.model.type == DeviceType::Wend || state.model.type == DeviceType::Sorn)
            memory.Join({{"byFlowRateFactorUnitsCode", "wnc40042_StdOrSpclVolumeFlowRateUnitCode"}});
        else
            Show("byFlowRateFactorUnitsCode", ChosenBy("byTVCode"));
        ShowFixedVariables();
        ShowChosenVariables();
        ShowLimits();
        OnOrder("unit", "CODE FIELD: what HART names beside a value, such as 33 byStaticTempUnitsCode; 0 ends it",
                [this](std::istream& words) {
                    int code = 0;
                    std::string field;
                    // The field is the rest of the line, because its name may contain a space, as
                    // in byVarCode=3 bySensorLimSpanUnitsCode. Skipping blanks first keeps them
                    // out of the map key, which must match NameOf exactly. If no field follows,
                    // getline fails and the order is refused.
                    const bool isWhole = words >> code >> std::ws && std::getline(words, field);
                    return isWhole && (m_own[field] = code) >= 0;
                });
    }

    /// A request may choose the variable, too: its unit is compared when all of it is stored.
    void Pass(double) override {
        // Comparing earlier could use the old variable, as a request may name the unit before the
        // code that selects it. The present unit is read through the field itself, so one set by
        // the unit order counts. A mismatch reads like byStaticTempUnitsCode 33, not 32.
        for (const Named& n : m_named)
            if (const int present = memory.Whole(n.field); present != n.unit)
                state.strangeUnits.push_back(n.field + " " + std::to_string(n.unit) + ", not " +
                                             std::to_string(present));
        // Matching or not, a named unit is compared once; left in the list, it would be reported
        // again at the next pass.
        m_named.clear();
    }

private:
    using Choice = std::function<int(int which)>;  // gives a variable
    // Gives a choice that reads the named field at each call and ignores the selector, so the unit
    // follows when another variable is assigned. The name is taken by value because the returned
    // function outlives the call.
    Choice ChosenBy(std::string name) {
        return [=, this](int) { return memory.Whole(name); };
    }
    // For a field whose unit is that of a variable. ShowCode takes over from there, and is used
    // directly where the unit comes from something else.
    void Show(std::string_view name, Choice variable) {
        ShowCode(name, [=, this](int which) { return variables.Unit(variable(which)); });
    }
    // Sets up both directions of a field that names a unit without changing it. The name is copied
    // into both functions, since some callers pass a temporary string that is gone after the call.
    void ShowCode(std::string_view name, std::function<double(int which)> unit) {
        memory.LiveEach(name, [this, unit, field = std::string(name)](int which) {
            // A unit given by order goes before the computed one. The value 0 counts as none,
            // which is how the order ends an override although the entry stays in the map.
            const auto own = m_own.find(NameOf(field, which));
            return own == m_own.end() || !own->second ? unit(which) : own->second;
        });
        // Accepts any code and keeps it for Pass; the variable's unit stays as it was.
        memory.OnWrite(name, [this, field = std::string(name)](double code, int which) {
            m_named.push_back({NameOf(field, which), int(code)});
            return true;
        });
    }
    // Replaces the star with the selector, so that each instance has its own entry: byVarCode=*
    // bySensorLimSpanUnitsCode with 3 becomes byVarCode=3 bySensorLimSpanUnitsCode. A name without
    // a star comes back unchanged.
    static std::string NameOf(std::string field, int which) {
        const std::size_t star = field.find('*');
        return star == field.npos ? field : field.replace(star, 1, std::to_string(which));
    }
    // Reads the unit as one byte and writes it to the variable itself, so every field that shows
    // this variable's unit changes with it. There is no comparison and no override by order here.
    void Change(std::string_view name, Choice variable) {
        memory.Convert(
            name, [=, this](int which) { return BytesOf(std::uint32_t(variables.Unit(variable(which))), 1); },
            [=, this](int which, ByteView unit) { variables.SetUnit(variable(which), int(WholeOf(unit))); });
    }

    void ShowFixedVariables() {
        static constexpr struct {
            std::string_view name;
            int variable;
        } units[] = {
            {"wnc30045_StdOrSpclMassTotalOrInventUnitCode", Variable::MassTotal},
            {"wnc30046_StdOrSpclVolumeTotalOrInventUnitCode", Variable::VolumeTotal},
            {"wnc42602_GSVTotalOrInventUnitCode", Variable::GasVolumeTotal},
            {"wnc31235_FrequencyInputTotalOrInventUnitCode", Variable::FrequencyInputTotal},
            {"byMassFlowUnitsCode", Variable::MassFlow},
            {"byDensityCutoffUnitsCode", Variable::Density},
            {"byStaticTempUnitsCode", Variable::Temperature},
            {"byAPIRefTempUnitsCode", Variable::Temperature},
            {"byStaticPressUnitsCode", Variable::Pressure},
            {"byZeroPressCorrPointPressUnits", Variable::Pressure},
        };
        // The functions refer to rows of the table and run after this method returns, which works
        // because the table is static.
        for (const auto& u : units) Show(u.name, [&u](int) { return u.variable; });
        memory.Live("byZeroOffsetUnitsCode", [] { return kUnitNotUsed; });  // microseconds have no code
    }
    void ShowChosenVariables() {
        for (const char* name : {"byPVRngValUnitsCode", "byPVSensorLimSpanUnitsCode", "byLowFlowCutoffUnitsCode"})
            Show(name, ChosenBy("byPVCode"));
        for (const std::string output : {"SV", "TV", "QV"})
            Show("by" + output + "UnitsCode", ChosenBy("by" + output + "Code"));
        Show("byVarCode=* bySensorLimSpanUnitsCode", [](int code) { return code; });
        // Analog output 2 carries the secondary variable; any other number is answered with the
        // primary one.
        Show("byAnalogOutNumCode=* byAnalogOutUprLwrRngValsUnitsCode",
             [this](int output) { return memory.Whole(output == 2 ? "bySVCode" : "byPVCode"); });
        // Follows the cutoff numbering of the other links. With mass at 2, types 0 to 3 mean
        // primary, secondary, mass and volume; with mass at 1 they mean primary, mass, volume and
        // secondary. The final test separates type 0 from whichever code is left for the secondary
        // output.
        Show("byCutoffTypeCode=* byLowFlowCutoffUnitsCode", [this](int cutoff) -> int {
            const int mass = state.model.ostra ? 2 : 1;
            if (cutoff == mass) return Variable::MassFlow;
            return cutoff == mass + 1 ? Variable::VolumeFlow : memory.Whole(cutoff ? "bySVCode" : "byPVCode");
        });
        // Only later models let the switch watch a chosen variable; for the others it is mass flow
        // whatever the assignment holds.
        Show("byFlowSwitchUnitsCode", [this](int) {
            return state.model.later ? memory.Whole("byFlowSwitchVarAssignment") : Variable::MassFlow;
        });
        // The event's own number goes into the lookup, so each event has the unit of the variable
        // it watches. The comparators below work in the same way.
        Show("byEventNumberCode=* byEventSetpointUnitsCode", [this](int event) {
            return memory.Whole("byEventNumberCode=" + std::to_string(event) + " byEventVarCode");
        });
        Show("byProcessComparatorIndex=* bySetpointUnitsCode", [this](int index) {
            return memory.Whole("byProcessComparatorIndex=" + std::to_string(index) + " byProcessVariableCode");
        });
        // A batch counts a total, so its unit is the total unit that belongs to the flow source,
        // not the unit of the flow. The preset number is ignored: all presets share it.
        for (const char* name : {"byBatchTotalAndTargetUnitsCode", "byBatchPresetNumber=* byBatchTargetUnitsCode"})
            ShowCode(name, [this](int) { return variables.TotalUnit(memory.Whole("byFlowSourceCode")); });
    }

    // The order matters twice: the values index the names in ShowLimits and select the block of
    // registers in LimitOf.
    enum Limit { Upper, Lower, Span };
    void ShowLimits() {
        const std::string names[] = {"UpperSensorLimit", "LowerSensorLimit", "MinimumSpan"};
        // Each limit is offered by variable code and again for the primary variable, whose code is
        // read at each access.
        for (const Limit limit : {Upper, Lower, Span}) {
            memory.LiveEach("byVarCode=* sfp" + names[limit], [=, this](int code) { return LimitOf(code, limit); });
            memory.Live("sfpPV" + names[limit], [=, this] { return LimitOf(memory.Whole("byPVCode"), limit); });
        }
    }
    double LimitOf(int variable, Limit limit) const {
        // The upper limits, the lower ones and the spans stand in a row, each for these four.
        constexpr Quantity sensed[] = {Quantity::MassFlow, Quantity::Temperature, Quantity::Density,
                                       Quantity::VolumeFlow};
        // Gas volume flow has no registers of its own and borrows the limits of volume flow.
        const Quantity q = variable == Variable::GasVolumeFlow ? Quantity::VolumeFlow : variables.QuantityOf(variable);
        // Each limit takes two registers and each block holds four limits, hence steps of 2 and 8.
        // The lower density limit is 30165 + 8 + 4 = 30177, and the volume flow span is 30165 + 16
        // + 6 = 30187. The order of sensed has to match that of the registers.
        for (int i = 0; i < 4; ++i)
            if (sensed[i] == q) return memory.Number("sfp" + std::to_string(30165 + 8 * limit + 2 * i));
        // What follows serves variables whose quantity isn't among the four. The lower limit is 0
        // for all of them. Specific gravity goes up to 5 with a span of 0.1; otherwise the span is
        // 1 and the upper limit 70 for Baume or 100.
        if (limit == Lower) return 0;
        if (variable == Variable::EdDensitySG) return limit == Upper ? 5 : 0.1;
        return limit == Span ? 1 : variable == Variable::EdDensityBaume ? 70 : 100;
    }

    struct Named {
        std::string field;
        int unit;
    };
    std::vector<Named> m_named;        // by the last request
    std::map<std::string, int> m_own;  // units that don't follow their variable
};
const Offer<UnitLinks> offered;
}  // namespace
}  // namespace simulated
