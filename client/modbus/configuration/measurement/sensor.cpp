/*
 * Binds the sensor's serial number, materials, flange and model to the sensor page.
 */
#include "client/device/connection/transmitter.h"
#include "client/device/displays/numberdisplays.h"
#include "client/views/configuration/measurement/sensor.h"

using namespace SensorDialog;

class QorGroupConfigSensor : public ConfigSensorGroup {
public:
    QorGroupConfigSensor() {
        // The serial number needs its own display, ShowWordSwappedLong, while the codes below use
        // the default.
        bind("dw40127_SensorSerialNumber", {SerialNumber}, ShowWordSwappedLong{});
        bind("ns40129_FlangeType", {Flange});
        bind("ns40130_SensorMaterial", {Material});
        bind("ns40131_LinerMaterial", {Liner});
        // Tarn gets no binding for the model text.
        if (!Session().GetTransmitter()->Is("Tarn")) bind("str40425_SensorType_Str16", {SensorModel});
    }
};

static const OfferGroups<QorGroupConfigSensor> offered;
