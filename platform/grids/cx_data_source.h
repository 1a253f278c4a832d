#pragma once

#include "platform/runtime/variant.h"

class TcxGridColumn;

// Records that the program stores itself, for example as a list of objects. A view reads all of them when the view's
// DataChanged is called, and writes each change that is made in the view back to the source.
class TcxCustomDataSource {
public:
    virtual ~TcxCustomDataSource() = default;

    virtual int GetRecordCount() const = 0;
    virtual Variant GetValue(int record, const TcxGridColumn& column) const = 0;
    // The source may ignore these changes, since the view then shows what it reads from the source.
    virtual void SetValue(int record, const TcxGridColumn& column, const Variant& value) = 0;
    virtual void InsertRecord(int at) = 0;
    virtual void DeleteRecord(int record) = 0;
};
