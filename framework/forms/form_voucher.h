#pragma once

#include <optional>

#include "framework/product_lines/muh_xquery.h"

class TForm;

// A form whose records become vouchers of the accounting module.
class IIntegration {
public:
    virtual ~IIntegration() = default;
    // Returns the key that identifies the lines of the current record's voucher. It may contain wildcards.
    virtual QString DoGetEntRefKey() = 0;
    // Locks or unlocks the controls of a record, because its voucher may keep it from being changed.
    virtual void DoArrangeLockControls(bool /*DoLock*/) {}
    // Whether a voucher is printed once it is written, and whether the form does that itself.
    virtual bool DoPrintMuhFis() { return false; }
    virtual bool DoPrintMuhFisInForm() { return false; }
};

bool SupportsIIntegration(const TForm& form);
QString GetFormEntRefKey(TForm& form);  // empty for a form without vouchers
// Returns the date of the voucher that has this key, or nothing if there is none.
std::optional<TDateTime> FindMuhFisByEntRefKey(const QString& key, const PConnect_Rec& books = {});
// Shows the latest voucher of the form's record in the accounting module.
void OpenFormMuhFis(TForm& form);
// Whether the form's record must not be changed because of its voucher. Raises an error for a form without vouchers.
bool CheckFormVoucherLock(TForm& form);
// Whether a transfer may replace the voucher that has the form's key in these books. Raises a warning if the voucher's
// month is closed.
bool CheckTransferVoucherLock(TForm& form, bool ask, const PConnect_Rec& books);

bool FormDoPrintMuhFis(TForm& form);  // both return false for a form without vouchers
bool FormDoPrintMuhFisInForm(TForm& form);
// Offers to print a voucher that was just written, if the form wants that.
void PrintVoucherAfterSave(TForm& form, int year, int month, const QString& number);
