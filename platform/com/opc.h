// All OPC interfaces.
#pragma once
#include "platform/com/com.h"
#include "platform/com/enumerators.h"
#include "platform/com/opcgroup.h"
#include "platform/com/opcserver.h"
