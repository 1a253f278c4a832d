#include "framework/forms/form_voucher.h"

#include "framework/controls/form_link_factory.h"
#include "framework/data/xquery.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/date_routines.h"
#include "framework/foundation/lookups.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/sql_text.h"
#include "framework/foundation/thread_session.h"
#include "framework/product_lines/e_defter.h"
#include "platform/controls/form.h"

namespace {

constexpr int LongestKey = 50;

// Returns year, month and number. A changed voucher is stored in each of its states, so the latest one counts.
QStringList FindLastVoucherOfKey(const QString& key) {
    const QString lines = u"FROM MUHFIS WHERE ENTEGREFKEY LIKE "_s + QuotedSQLStr(key) + u" AND KAYITSEKLI='D'"_s;
    TXQuery voucher(nullptr);
    if (!voucher.RecSQL(u"SELECT FISNO,TARIH,YIL_KODU "_s + lines + u" AND ISLEMSIRANO=(SELECT MAX(ISLEMSIRANO) "_s +
                        lines + u") ORDER BY FISNO DESC"_s))
        return {QString(), u"0"_s, QString()};
    return {voucher.FieldByName(u"YIL_KODU")->AsString(),
            QString::number(GetMonthOfDate(voucher.FieldByName(u"TARIH")->AsDateTime())),
            voucher.FieldByName(u"FISNO")->AsString()};
}

// Returns nothing if the accounting integration is off or the form's record has no voucher.
std::optional<TDateTime> VoucherDateOf(TForm& form, const PConnect_Rec& books) {
    if (!IsMuhEnteg()) return {};
    if (!SupportsIIntegration(form)) throw Exception(u"Integration Interface is not supported!"_s);
    return FindMuhFisByEntRefKey(GetFormEntRefKey(form), books);
}

bool MayReverseVouchers() { return CanUseReverseEntry(Session().Zelvar_Modul(), Session().Zelvar_Program()); }

}  // namespace

bool SupportsIIntegration(const TForm& form) { return dynamic_cast<const IIntegration*>(&form); }

QString GetFormEntRefKey(TForm& form) {
    auto* integrated = dynamic_cast<IIntegration*>(&form);
    return integrated ? integrated->DoGetEntRefKey().left(LongestKey) : QString();
}

std::optional<TDateTime> FindMuhFisByEntRefKey(const QString& key, const PConnect_Rec& books) {
    TMuhXQuery voucher(books);
    if (key.isEmpty() || !voucher.Find(Sql(u"SELECT FISNO, TARIH FROM %1 WHERE ENTEGREFKEY %2",
                                           Raw(books ? u"TBLMUHFIS"_s : u"MUHFIS"_s), Raw(RefKeyComparison(key)))))
        return {};
    return voucher.DateOf(u"TARIH");
}

void OpenFormMuhFis(TForm& form) {
    if (!IsMuhEnteg() || !SupportsIIntegration(form)) return;
    TZelFormlinkFactory::GetZelLink(ActYevmiyeFis, FindLastVoucherOfKey(GetFormEntRefKey(form)))->LinkExecute();
}

bool CheckFormVoucherLock(TForm& form) {
    const std::optional<TDateTime> date = VoucherDateOf(form, {});
    if (!date) return false;
    return !IsEDefterDateOpen(*date) ||
           (!MayReverseVouchers() && !CheckVoucherProgramRight(EditOperation, false, *date));
}

bool CheckTransferVoucherLock(TForm& form, bool ask, const PConnect_Rec& books) {
    constexpr int reverseQuestion = 1248, integrationTexts = 13;
    const std::optional<TDateTime> date = VoucherDateOf(form, books);
    if (!date) return true;
    RequireEDefterDateOpen(*date);
    if (!MayReverseVouchers()) return CheckVoucherProgramRight(EditOperation, true, *date);
    return !ask || !CheckVoucherProgramRight(EditOperation, false, *date) ||
           ShowMessageBox(GetTextById(reverseQuestion, integrationTexts), QuestionMessage) == mrYes;
}

bool FormDoPrintMuhFis(TForm& form) {
    auto* integrated = dynamic_cast<IIntegration*>(&form);
    return integrated && integrated->DoPrintMuhFis();
}

bool FormDoPrintMuhFisInForm(TForm& form) {
    return FormDoPrintMuhFis(form) && dynamic_cast<IIntegration&>(form).DoPrintMuhFisInForm();
}

void PrintVoucherAfterSave(TForm& form, int year, int month, const QString& number) {
    if (FormDoPrintMuhFis(form) && !FormDoPrintMuhFisInForm(form)) PrintVoucherByKey(number, year, month);
}
