// All OPC interfaces.
#pragma once
#include "platform/com/com.h"
#include "platform/com/enumerators.h"
#include "platform/com/opc_group.h"
#include "platform/com/opc_server.h"
