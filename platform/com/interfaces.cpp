// The interfaces that cross process borders. The order is part of the wire format.
#include "platform/com/classobjects.h"
#include "platform/com/endofreads.h"
#include "platform/com/loans.h"
#include "platform/com/opc.h"
#include "platform/com/proxy.h"
#include "platform/com/recentanswers.h"

namespace com {
using Proxy = ProxyOf<IClassObjects, IClassFactory, IPersist, IConnectionPointContainer, IConnectionPoint, IEnumString,
                      IEnumOPCItemAttributes, IOPCServer, IOPCCommon, IOPCBrowseServerAddressSpace, IOPCItemProperties,
                      IOPCShutdown, IOPCGroupStateMgt, IOPCItemMgt, IOPCSyncIO, IOPCAsyncIO2, IOPCDataCallback,
                      IOPCEventServer, IEndOfReads, ILoans, IRecentAnswers>;
constexpr InterfaceList kInterfaces{&Proxy::Make, &Proxy::Of, &Proxy::Bit};
}  // namespace com
