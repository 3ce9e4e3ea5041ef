#pragma once
#include "tools/databases/tables.h"

/// The fields of all commands and all registers, each for the transmitters that have it. `exceptions` tells what the
/// catalogue can't.
void WriteDataItems(Builder&, const TextTable& exceptions);
/// The rows of "OpcItemId" made from field names: each for the transmitters whose commands have the field.
void WriteOpcItems(Builder&, const TextTable&);
/// The settings of a configuration file, with the HART fields that carry them.
void WriteTransferItems(Builder&, const TextTable&);
