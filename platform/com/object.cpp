/*
 * Defines the process-wide count that a ComObject holds while it exists.
 */
#include "platform/com/object.h"

CComModule _Module;
