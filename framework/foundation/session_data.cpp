#include "framework/foundation/session_data.h"

#include "platform/data/dataset.h"
#include "platform/runtime/exceptions.h"

namespace {

[[noreturn]] void RaiseNoData() { throw EDatabaseError(u"Veritabanı katmanı yüklenmedi."_s); }

}  // namespace

SessionData& DataLayer() {
    static SessionData data;
    return data;
}

std::unique_ptr<TDataSet> SelectRows(const QString& select) {
    if (!DataLayer().select) RaiseNoData();
    return DataLayer().select(select);
}

void ExecuteStatement(const QString& statement) {
    if (!DataLayer().execute) RaiseNoData();
    DataLayer().execute(statement);
}
