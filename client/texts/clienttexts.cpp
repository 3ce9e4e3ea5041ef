/*
 * Defines the module to which ClientText objects add their texts.
 */
#include "client/texts/clienttexts.h"

Module ClientTexts(L"corvane", {});
