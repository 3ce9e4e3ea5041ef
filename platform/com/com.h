// The component layer as components and their callers use it.
#pragma once
#include "platform/com/activation.h"
#include "platform/com/connectionpoint.h"
#include "platform/com/object.h"
#include "platform/com/results.h"
#include "platform/com/unknown.h"
