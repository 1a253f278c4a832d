#include "framework/forms/form_voucher.h"

#include "framework/controls/form_link_factory.h"
#include "framework/data/xquery.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/date_routines.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/thread_session.h"
#include "platform/controls/form.h"

std::function<bool(TDateTime)> IsEDefterDateOpen;

namespace {

constexpr int LongestKey = 50;

// Year, month and number. A voucher that was changed is there in each of its states.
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

}  // namespace

bool SupportsIIntegration(const TForm& form) { return dynamic_cast<const IIntegration*>(&form); }

QString GetFormEntRefKey(TForm& form) {
    auto* integrated = dynamic_cast<IIntegration*>(&form);
    return integrated ? integrated->DoGetEntRefKey().left(LongestKey) : QString();
}

std::optional<TDateTime> FindMuhFisByEntRefKey(const QString& key) {
    if (key.isEmpty()) return {};
    TXQuery voucher(nullptr);
    const QString statement = u"SELECT FISNO, TARIH FROM MUHFIS WHERE ENTEGREFKEY LIKE "_s + QuotedSQLStr(key);
    if (!voucher.RecSQL(TXQuery::SQLWithNoLock(statement))) return {};
    return voucher.FieldByName(u"TARIH")->AsDateTime();
}

void OpenFormMuhFis(TForm& form) {
    if (!IsMuhEnteg() || !SupportsIIntegration(form)) return;
    TZelFormlinkFactory::GetZelLink(ActYevmiyeFis, FindLastVoucherOfKey(GetFormEntRefKey(form)))->LinkExecute();
}

bool CheckFormVoucherLock(TForm& form) {
    if (!IsMuhEnteg()) return false;
    if (!SupportsIIntegration(form)) throw Exception(u"Integration Interface is not supported!"_s);
    const std::optional<TDateTime> date = FindMuhFisByEntRefKey(GetFormEntRefKey(form));
    if (!date) return false;
    if (IsEDefterDateOpen && !IsEDefterDateOpen(*date)) return true;
    return !CanUseReverseEntry(Session().Zelvar_Modul(), Session().Zelvar_Program()) &&
           !CheckVoucherProgramRight(EditOperation, false, *date);
}
