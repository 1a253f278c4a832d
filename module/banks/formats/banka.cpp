/*
 * Provides what the layouts share: the parameters of the current file, default rounding, job
 * names, shortening of firm codes and the switches for the window's inputs. PrepareParams must
 * come first for each file, since it also drops what was collected for the previous one.
 */
#include "module/banks/formats/banka.h"

#include "framework/data/sql.h"
#include "framework/foundation/amounts.h"
#include "module/banks/formats/layout_fields.h"

void TBanka::PrepareParams(TInfo info) {
    Info = std::move(info);
    jobNames_.clear();
    CutCodeRemarks.clear();
}

// Rounding each amount before it is summed keeps the total equal to the lines: twice 10.004 gives
// 20.00, not 20.01.
double TBanka::AmountToWrite(double amount) const { return RoundDecimal(amount, 2); }

void TBanka::CheckPayee(const BankPayment& payment) {
    // Not for Excel layouts, where GetDetailLine would already fill a row of the sheet.
    if (GetBankFileType() == bftText) GetDetailLine(payment);
}

QString TBanka::GetPersonJobName(const BankPayment& payment) {
    if (const auto known = jobNames_.find(payment.jobCode); known != jobNames_.end()) return known->second;
    const QString select = TXQuery::SQLWithNoLock(Sql(u"Select Aciklama from Meslek Where Kod=%1", payment.jobCode));
    // An unknown code is stored as an empty name, so it isn't queried again either.
    return jobNames_[payment.jobCode] = ReadText(select).value_or(QString());
}

QString TBanka::CutFirmCode(const QString& code, int width, const QString& codeName) {
    const QString whole = LayoutFields::WithoutSpareZeros(code, width), fitted = whole.left(width);
    // Losing only blanks is no cut and needs no remark.
    if (whole.trimmed() == fitted.trimmed()) return fitted;
    const QString remark =
        u"%1 (%2) bu banka için uzun olduğundan dosyaya %3 olarak yazıldı. Dosyadaki kod doğruysa devam "
        "ediniz; yanlışsa kodu düzeltip dosyayı yeniden oluşturunuz."_s.arg(codeName, code, fitted);
    // Layouts may ask for the same code on every line.
    if (!CutCodeRemarks.contains(remark)) CutCodeRemarks.append(remark);
    return fitted;
}

void TBanka::TurnOff(std::initializer_list<Input> inputs) {
    for (const Input input : inputs) AccessibilityOfForm.*input = false;
}

void TBanka::TurnOn(std::initializer_list<Input> inputs) {
    for (const Input input : inputs) AccessibilityOfForm.*input = true;
}

void TBanka::TurnOnCurrencyInputs() {
    TurnOn({&TAccessibilityOfForm::DovTipEnabled, &TAccessibilityOfForm::DovRehEnabled,
            &TAccessibilityOfForm::KurTarihEnabled, &TAccessibilityOfForm::KurEnabled});
}
