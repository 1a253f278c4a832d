/*
 * Applies record locks to employees' cards for code that changes them by its own SQL.
 * DemandUnlockedCard raises a refusal that tells number and company, and IsLeftOutAsLocked turns
 * it into a note, so that a run can go on without him.
 */
#include "module/common/employee_locks.h"

#include "framework/data/record_locks.h"
#include "framework/foundation/messages.h"
#include "module/common/batch_run.h"
#include "platform/runtime/text.h"

namespace {

const QString CardTable = u"SICIL"_s;

StoredTextReader KeyOfCard(const QString& company, const QString& number) {
    // The texts are captured by value, so the reader stays valid after the arguments are gone.
    return [=](const QString& column) -> std::optional<QString> {
        if (SameName(column, u"ISYERI")) return company;
        if (SameName(column, u"SICILNO")) return number;
        return std::nullopt;
    };
}

}  // namespace

void DemandUnlockedCard(const QString& company, const QString& number, UserOperation operation) {
    try {
        CheckRowLock(CardTable, KeyOfCard(company, number), operation);
    } catch (EZelvarWarning& refusal) {
        refusal.SetMessage(u"Personel %1 (işyeri %2): %3"_s.arg(number, company, refusal.Message()));
        throw;
    }
}

bool IsLeftOutAsLocked(BatchRun& run, const QString& company, const QString& number, UserOperation operation) {
    try {
        DemandUnlockedCard(company, number, operation);
        return false;
    } catch (const EZelvarWarning& refusal) {
        // Only EZelvarWarning is taken as a refusal; other errors go on to the caller.
        run.Note(refusal.Message());
        return true;
    }
}

void RemoveCardLock(const QString& company, const QString& number) {
    RemoveRowLock(CardTable, KeyOfCard(company, number));
}
