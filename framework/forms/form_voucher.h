#pragma once

#include <optional>

#include "framework/product_lines/muh_xquery.h"

class TForm;

// A form whose records become vouchers of the accounting module.
class IIntegration {
public:
    virtual ~IIntegration() = default;
    // What the lines of the current record's voucher are known by; it may hold wildcards.
    virtual QString DoGetEntRefKey() = 0;
    // For a record that its voucher keeps from being changed.
    virtual void DoArrangeLockControls(bool /*DoLock*/) {}
    // Whether a voucher is printed once it is written, and whether the form does that itself.
    virtual bool DoPrintMuhFis() { return false; }
    virtual bool DoPrintMuhFisInForm() { return false; }
};

bool SupportsIIntegration(const TForm& form);
QString GetFormEntRefKey(TForm& form);  // empty for other forms
// The date of the voucher; nothing when there is none.
std::optional<TDateTime> FindMuhFisByEntRefKey(const QString& key, const PConnect_Rec& books = {});
// Shows the latest one in the accounting module.
void OpenFormMuhFis(TForm& form);
// Whether the form's record must stay as it is because of its voucher. Raises an error for a form that has none.
bool CheckFormVoucherLock(TForm& form);
// Whether a transfer may take the place of the voucher that the form's key has in those books. Raises a warning when
// its month is closed.
bool CheckTransferVoucherLock(TForm& form, bool ask, const PConnect_Rec& books);

bool FormDoPrintMuhFis(TForm& form);  // both false for other forms
bool FormDoPrintMuhFisInForm(TForm& form);
// Offers the print of a voucher that was just written, if the form wants that.
void PrintVoucherAfterSave(TForm& form, int year, int month, const QString& number);
