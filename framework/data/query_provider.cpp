/*
 * Ties the ADO query to the framework's helpers: SetZelvarSQL stores the prepared text, the open
 * and execute methods run it, and xqNavigate reports through Bof, Eof and IsEmpty whether a move
 * reached a row.
 */
#include "framework/data/query_provider.h"

#include "framework/data/connection_helpers.h"
#include "framework/data/statement_text.h"
#include "platform/runtime/string_list.h"

TZelvarADOQuery::TZelvarADOQuery(TComponent* owner, Fetch fetch) : TADOQuery(owner) {
    // Without parameter parsing, a colon in the SQL text, as in the literal '10:30', isn't taken
    // for the start of a parameter.
    ParamCheck = false;
    EnableBCD = false;
    if (fetch == Fetch::Packets) {
        CursorLocation = TCursorLocation::Server;
        CacheSize = 250;
    }
}

void TZelvarADOQuery::SetZelvarSQL(const QString& text, bool isItWorkPlace, TDataBaseType database) {
    SQL().SetText(PrepareSQLText(isItWorkPlace, database, UpperCaseSQLOutsideQuotes(text)));
}

void TZelvarADOQuery::ZelvarOpen() { OpenADOQueryLogged(*this); }
void TZelvarADOQuery::ZelvarExecSQL() { ExecADOQueryLogged(*this); }
bool TZelvarADOQuery::RecSQL(const QString& text) { return RecADOSQL(*this, text); }

void TZelvarADOQuery::Set_xqADOConnection(TADOConnection* connection) { BindADOQuery(*this, connection); }

bool TZelvarADOQuery::xqNavigate(TFetchOperation kind) {
    switch (kind) {
        // After a foNext that ran past the last row, Eof is set, so this returns false until
        // another move.
        case foCurrent: return !Bof() && !Eof();
        case foFirst: First(); return !IsEmpty();
        case foNext: Next(); return !Eof();
        case foPrior: Prior(); return !Bof();
        case foLast: Last(); return !IsEmpty();
        default: return false;
    }
}

int TZelvarADOQuery::xqMoveBy(int distance) { return MoveBy(distance); }

#include "moc_query_provider.cpp"
