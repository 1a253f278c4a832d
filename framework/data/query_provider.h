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
    // Moves as asked; whether there is a current row afterwards.
    virtual bool xqNavigate(TFetchOperation kind) = 0;
    virtual int xqMoveBy(int distance) = 0;  // the rows moved
    // The rows with their fields; the current one is that of the last move.
    virtual TDataSet& xqRows() = 0;
    virtual void xqClose() = 0;
};

// An ADO query whose texts are prepared and traced, and whose errors are the framework's.
class TZelvarADOQuery : public TADOQuery, public IXQuerySubCompInt {
    Q_OBJECT

public:
    // All rows at once, or in packets of 250 while the reader moves on.
    enum class Fetch { AllRows, Packets };
    explicit TZelvarADOQuery(TComponent* owner = nullptr, Fetch fetch = Fetch::AllRows);

    void SetZelvarSQL(const QString& text, bool isItWorkPlace, TDataBaseType database);
    void ZelvarOpen();
    void ZelvarExecSQL();
    // Whether the select has rows.
    bool RecSQL(const QString& text);

    TADOConnection* xqADOConnection() const override { return Connection(); }
    void Set_xqADOConnection(TADOConnection* connection) override;
    bool xqNavigate(TFetchOperation kind) override;
    int xqMoveBy(int distance) override;
    TDataSet& xqRows() override { return *this; }
    void xqClose() override { Close(); }
};
