#pragma once

#include <functional>
#include <optional>

#include "platform/runtime/date_time.h"

class TForm;

// A form whose records become vouchers of the accounting module.
class IIntegration {
public:
    virtual ~IIntegration() = default;
    // What the lines of the current record's voucher are known by; it may hold wildcards.
    virtual QString DoGetEntRefKey() = 0;
};

bool SupportsIIntegration(const TForm& form);
QString GetFormEntRefKey(TForm& form);  // empty for other forms
// The date of the voucher; nothing when there is none.
std::optional<TDateTime> FindMuhFisByEntRefKey(const QString& key);
// Shows the latest one in the accounting module.
void OpenFormMuhFis(TForm& form);
// Whether the form's record must stay as it is because of its voucher. Raises an error for a form that has none.
bool CheckFormVoucherLock(TForm& form);
// False for a date in a period whose electronic ledger is closed. The ledger, where there is one, enters itself here.
extern std::function<bool(TDateTime date)> IsEDefterDateOpen;
