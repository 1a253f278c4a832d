#pragma once

#include "platform/runtime/variant.h"

class TcxGridColumn;

// Records that the program keeps in its own way, as a list of objects. A view reads them all when it is told that they
// changed, and hands back each change that is made in it.
class TcxCustomDataSource {
public:
    virtual ~TcxCustomDataSource() = default;

    virtual int GetRecordCount() const = 0;
    virtual Variant GetValue(int record, const TcxGridColumn& column) const = 0;
    // These may do nothing: the view shows what it reads afterwards.
    virtual void SetValue(int record, const TcxGridColumn& column, const Variant& value) = 0;
    virtual void InsertRecord(int at) = 0;
    virtual void DeleteRecord(int record) = 0;
};
