// The codes of kinds/statuscode.h, worked out the same way over both protocols.
#pragma once

class ClientSideItem;

/// By the quality of an item that is always read.
int ConnectionStatusOf(const ClientSideItem*);
