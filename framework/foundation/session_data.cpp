/*
 * Forwards the session's database calls to functions held in one shared object, which the data
 * layer fills. Each call checks its function first, so a call that comes too early raises
 * EDatabaseError instead of std::bad_function_call.
 */
#include "framework/foundation/session_data.h"

#include "platform/data/dataset.h"
#include "platform/runtime/exceptions.h"

namespace {

template <class Service>
const Service& RequireLoaded(const Service& service) {
    if (!service)
        throw EDatabaseError(
            u"Veritabanına ulaşılamadı. Sistem yöneticinize başvurunuz (veritabanı katmanı yüklenmedi)."_s);
    return service;
}

}  // namespace

SessionData& DataLayer() {
    static SessionData data;
    return data;
}

std::unique_ptr<TDataSet> SelectRows(const QString& select) { return RequireLoaded(DataLayer().select)(select); }
void ExecuteStatement(const QString& statement) { RequireLoaded(DataLayer().execute)(statement); }
TDataSet* CachedParameters(int table) { return RequireLoaded(DataLayer().cachedParameters)(table); }
