/*
 * Binds the function block page, with the block index first and the settings of a block after it.
 */
#include "client/device/displays/variabledisplays.h"
#include "client/views/configuration/applications/functionblocks.h"

class QorGroupConfigFunctionBlocks : public ConfigFunctionBlocksGroup {
public:
    QorGroupConfigFunctionBlocks() {
        using namespace FunctionBlocksDialog;
        bind("w41505_FieldbusAIFcnBlockIndex", {Block});
        bind("w41506_FieldbusAITargetMode", {TargetMode});
        // An address beginning with 3 is an input register in Modbus numbering, which can be read
        // but not written.
        bind("w31507_FieldbusAIActualMode", {ActualMode});
        // ScaleUnits is served twice: the channel's display works on it, and the next line binds
        // it to its own register.
        bind("w41508_FieldbusAIChannel", {Channel}, ShowChannelUnits{ScaleUnits});
        bind("w41509_FieldbusAIXDScaleUnits", {ScaleUnits});
        bind("w41510_FieldbusAILType", {LType});
        bind("w41511_FieldbusIntegratorBlockType", {IntegratorType});
    }
};

static const OfferGroups<QorGroupConfigFunctionBlocks> offered;
