// Sorn's calibration number holds the tube's period in vacuum and at 1 g/cm3, five digits each, and four characters
// more. The square of the period is linear in the density.
#include "catalogue/units.h"
#include "client/hart/calibration/sensor/sensorgroup.h"
#include <cmath>

namespace {
// Two periods of five digits and the four further characters make 14.
constexpr std::size_t kDigits = 5, kLength = 14;
constexpr int kSamples = 100;

/// 0 when it can't be read.
double PeriodIn(const CString& number, std::size_t first) {
    VARIANT period;
    return VariantChangeType(period, VARIANT(number.substr(first, kDigits)), VT_R8) == S_OK ? period.dblVal : 0;
}
}  // namespace

// A calibration is a run of calls with steps 1 to 100. Step 1 reads the number and clears the sum,
// each step adds one period, and step 100 averages them and writes. m_number and the values
// derived from it must stay as they are throughout the run.
template <class Kind, int Point>
class SornDensityPoint : public HartSensorGroup<Kind> {
public:
    SornDensityPoint() {
        // These items have no control; ProcessDensityCalSample reads them itself at each step.
        for (ClientSideItem* item : m_sample) item->isActive = false;
        m_numberItem = this->bind(m_read["strSensorDensityCalNumber_Str14"], {DensityPointDialog::CalNumber});
        this->BindDensity();
        this->whole(m_write);
    }
    // Nothing to send here: the work is done sample by sample.
    DWORD PerformCalibration() override { return 0; }
    DWORD ProcessDensityCalSample(int step, float reference, CString* calNumber) override {
        if (const DWORD r = step == 1 ? Begin() : 0) return r;
        if (this->ReadItems(m_sample))  // one answer of a hundred may be lost
            if (const DWORD r = this->ReadItems(m_sample)) return r;
        float measured = 0;
        m_sample[0]->GetFloatValue(measured);
        // Empty if the transmitter's unit can't be converted to g/cm3, the unit in which the
        // calibration line is defined.
        const auto density = ConvertUnit(measured, QorGroup::ValueOf(m_sample[1]), kGramsPerCm3);
        if (!density) return QOR_E_UNIT_UNUSABLE;
        // Turns the density back into the tube's period. With periods of 10000 and 12000, a
        // density of 0.5 gives the root of 122000000, about 11045.
        m_sum += std::sqrt(m_emptySquare + (m_fullSquare - m_emptySquare) * *density);
        return step == kSamples ? Write(reference, *calNumber) : 0;
    }

private:
    DWORD ReadNumber(CString& number) {
        if (const DWORD r = this->ReadItems({&m_numberItem, 1})) return r;
        return m_numberItem->GetValueText(number) || number.empty() ? QOR_E_NOT_SUPPORTED : 0;
    }
    // Refuses a number of another length, an unreadable period, and a full period that isn't above
    // the empty one, since the line between them must rise.
    DWORD Begin() {
        if (const DWORD r = ReadNumber(m_number)) return r;
        if (m_number.size() != kLength) return QOR_E_VALUE_OUT_OF_RANGE;
        m_empty = PeriodIn(m_number, 0);
        m_full = PeriodIn(m_number, kDigits);
        m_emptySquare = m_empty * m_empty;
        m_fullSquare = m_full * m_full;
        m_sum = 0;
        return m_empty > 0 && m_full > m_empty ? 0 : QOR_E_VALUE_OUT_OF_RANGE;
    }
    DWORD Write(double density, CString& written) {
        CString present;
        if (const DWORD r = ReadNumber(present)) return r;
        if (present != m_number) return QOR_E_ALREADY_BUSY;  // the samples were measured with two
        const double square = std::pow(m_sum / kSamples, 2);
        // One end of the line stays and the other is moved so that the line passes through the
        // mean period at the reference density. Point 1 keeps the full period, point 2 the empty
        // one. For point 2, with 10000 empty and a mean of 11000 at 0.5, the square is 100000000 +
        // 21000000 / 0.5, which gives 11916.
        const double period =
            std::round(std::sqrt(Point == 1 ? square - density / (1 - density) * (m_fullSquare - square)
                                            : m_emptySquare + (square - m_emptySquare) / density));
        // Keeps the empty period below the full one and both within five digits: with 10000 empty,
        // the full one may be 10001 to 99999.
        const double least = Point == 1 ? 1 : m_empty + 1, most = Point == 1 ? m_full - 1 : 99999;
        // Negated so that NaN is refused too, as when the square under the root is negative.
        if (!(period >= least && period <= most)) return QOR_E_VALUE_OUT_OF_RANGE;
        // Replaces five characters at offset 0 or 5 and leaves the rest alone. The zeros in front
        // matter: 9866 becomes 09866, so nothing behind it shifts.
        written = CString(m_number).replace((Point - 1) * kDigits, kDigits, Format(L"%05d", int(period)));
        const DWORD result = this->execute(m_write, {VARIANT(written)});
        // News from before the write would show the former number again. And an answer may be lost.
        return !ReadNumber(present) && present == written ? 0 : result;
    }

    C153_ReadSensorDensityCalNumber m_read{*this};
    C154_WriteSensorDensityCalNumber m_write{*this};
    C003_ReadDynVarsAndPVCurrent m_dynamic{*this};
    // Bound without controls, and declared after m_dynamic because they are taken from it.
    ClientSideItem* const m_sample[2] = {this->bind(m_dynamic["sfpQVDataValue"]),
                                         this->bind(m_dynamic["byQVUnitsCode"])};
    ClientSideItem* m_numberItem;
    CString m_number;
    double m_empty = 0, m_full = 0, m_emptySquare = 0, m_fullSquare = 0, m_sum = 0;
};
class HartQorGroupCalDensityPoint1Sorn : public SornDensityPoint<CalDensityPoint1SornGroup, 1> {};
class HartQorGroupCalDensityPoint2Sorn : public SornDensityPoint<CalDensityPoint2SornGroup, 2> {};

static const OfferGroups<HartQorGroupCalDensityPoint1Sorn, HartQorGroupCalDensityPoint2Sorn> offered;
