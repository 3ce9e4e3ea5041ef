// A configuration of the HART server for one test.
#pragma once
#include "platform/base/text.h"
#include "tests/server/core/configdatabase.h"

struct HartDatabase : ConfigDatabase {
    HartDatabase() : ConfigDatabase{{L"Commands", 10}, {L"DataItems", 38}} {}
    struct Field {
        const wchar_t* name;
        int kind = 0, readOnly = 0, type = 1, length = 1, offset = 0;
    };
    void AddField(int id, int command, const Field& f) {
        Add(L"DataItems", Format(L"%d,%d,'%s',0,0,0,0,0,0,0,0,0,'',0,0,'','','','','',0,0,0,'','','','',%d,%d,%d,0,0,"
                                 L"%d,%d",
                                 id, command, f.name, f.kind, f.offset, f.readOnly, f.type, f.length));
    }
};
