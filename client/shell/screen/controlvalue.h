#pragma once
#include "platform/base/types.h"

class ClientSideItem;
class CWnd;

/// What a data-bound control shows becomes the value to write of its item; a result code when it isn't one.
DWORD TakeControlValue(ClientSideItem&, CWnd& control);
