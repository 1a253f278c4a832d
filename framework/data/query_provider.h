#pragma once

#include "framework/foundation/session_types.h"
#include "platform/data/ado.h"

enum TFetchOperation { foCurrent = 0, foFirst = 1, foNext = 2, foPrior = 3, foLast = 4, foColDesc = 5 };

// Where a query gets its rows from.
class IXQuerySubCompInt {
public:
    virtual ~IXQuerySubCompInt() = default;

    virtual TADOConnection* xqADOConnection() const = 0;
    virtual void Set_xqADOConnection(TADOConnection* connection) = 0;
    // Moves to another row and returns whether there is a current row afterwards.
    virtual bool xqNavigate(TFetchOperation kind) = 0;
    virtual int xqMoveBy(int distance) = 0;  // returns by how many rows it moved
    // The rows with their fields. The current row is the one that the last move reached.
    virtual TDataSet& xqRows() = 0;
    virtual void xqClose() = 0;
};

// An ADO query that prepares its SQL text for the database, writes it to the trace and raises the framework's errors.
class TZelvarADOQuery : public TADOQuery, public IXQuerySubCompInt {
    Q_OBJECT

public:
    // All rows at once, or in packets of 250 while the reader moves on.
    enum class Fetch { AllRows, Packets };
    explicit TZelvarADOQuery(TComponent* owner = nullptr, Fetch fetch = Fetch::AllRows);

    void SetZelvarSQL(const QString& text, bool isItWorkPlace, TDataBaseType database);
    void ZelvarOpen();
    void ZelvarExecSQL();
    // Opens a select and returns whether it has rows.
    bool RecSQL(const QString& text);

    TADOConnection* xqADOConnection() const override { return Connection(); }
    void Set_xqADOConnection(TADOConnection* connection) override;
    bool xqNavigate(TFetchOperation kind) override;
    int xqMoveBy(int distance) override;
    TDataSet& xqRows() override { return *this; }
    void xqClose() override { Close(); }
};
