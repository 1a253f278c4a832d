#include "module/common/payroll_settings.h"

#include "framework/foundation/amounts.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/sql_text.h"
#include "framework/foundation/versions.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_session.h"
#include "module/common/running_rights.h"
#include "module/common/unchanged_payroll.h"

namespace {
const QString Group = u"MIRVALEN"_s;
thread_local QString visitedCompany;
}  // namespace

bool MirvalenFlag(const char* key) {
    const QString name = QString::fromLatin1(key);
    return UnchangedPayroll::Once(name, [&] { return ReadPrgParamFlag(Group, name); });
}

QString MirvalenText(const char* key) {
    const QString name = QString::fromLatin1(key);
    return UnchangedPayroll::Once(name + u'=', [&] { return ReadPrgParamText(Group, name); });
}

bool GetSetting_CAKBCIKISTARKONTROLYOK() { return MirvalenFlag("CAKBCIKISTARKONTROLYOK"); }
bool GetSetting_K5763M20GIRISTARKONTROL() { return MirvalenFlag("K5763M20GIRISTARKONTROL"); }
bool GetSetting_AYCALGUN() { return MirvalenFlag("AYCALGUN"); }
bool GetSetting_AYCALGUN2() { return MirvalenFlag("AYCALGUN") && ParseInt(MirvalenText("AYCALGUN")) == 2; }
bool GetSetting_TUMKYKBRUTUCRETGUNCELLE() { return MirvalenFlag("TUMKYKBRUTUCRETGUNCELLE"); }
bool GetSetting_DEVIRTEKRARINDAPRMSAKLA() { return MirvalenFlag("DEVIRTEKRARINDAPRMSAKLA"); }
bool GetSetting_PUANTAJTEXTDOSYA() { return MirvalenFlag("PUANTAJTEXTDOSYA"); }
QString GetPrgParam_PUANTAJTEXTDOSYA() { return MirvalenText("PUANTAJTEXTDOSYA"); }
bool GetSetting_FARKISLEMISICILNOKONTROL() { return MirvalenFlag("FARKISLEMISICILNOKONTROL"); }
bool GetSetting_GUNDEVAMSILINMESIN() { return MirvalenFlag("GUNDEVAMSILINMESIN"); }
bool GetSetting_TCKIMLIKNOSERVISKONTROL() { return MirvalenFlag("TCKIMLIKNOSERVISKONTROL"); }

bool IsVersionAtLeast301() { return IsApprovedVersionAtLeast(3, 0, 1); }
bool IsVersionAtLeast502() { return IsApprovedVersionAtLeast(5, 0, 2); }
bool IsVersionAtLeast5010() { return IsApprovedVersionAtLeast(5, 0, 10); }
bool IsVersionAtLeast5012() { return IsApprovedVersionAtLeast(5, 0, 12); }
bool IsVersionAtLeast4014() { return IsApprovedVersionAtLeast(4, 0, 14); }

bool IsYearAtLeast(const TDataSet& Sirket, int year) { return Count(Sirket, u"SIMDIKIYIL") >= year; }

QString CurrentCompany() { return visitedCompany.isEmpty() ? PayrollSession().IsYeri() : visitedCompany; }
InCompany::InCompany(const QString& company) : before_(std::exchange(visitedCompany, company)) {}
InCompany::~InCompany() { visitedCompany = before_; }

QString WithCompanyCode(const QString& company, const QString& text) {
    return PayrollSession().MerkezMi ? u"İşyeri %1: %2"_s.arg(company, text) : text;
}

QString BuildWorkplaceFilter() { return BuildWorkplaceFilter(CurrentCompany()); }
QString BuildWorkplaceFilter(const QString& Isyeri) { return Sql(u"(ISYERI = %1)", Isyeri); }

bool CheckProgramRight(int module, int program, ChangeKind kind, bool showMessage, int year, int month) {
    QString refusal;
    if (CheckRightInCompany(CurrentCompany(), module, program, UserOperation(kind), FirstDayOfMonth(year, month),
                            refusal))
        return true;
    if (showMessage) ShowMessageBox(refusal, NoticeMessage);
    return false;
}

bool RunningProgramMay(ChangeKind kind, int year, int month) {
    const int module = Session().Zelvar_Modul(), program = Session().Zelvar_Program();
    // The engine checks this for each employee, so the answer is kept.
    const QString question =
        u"right %1 %2 %3 %4 "_s.arg(program).arg(int(kind)).arg(year).arg(month) + CurrentCompany();
    return UnchangedPayroll::Once(question,
                                  [&] { return CheckProgramRight(module, program, kind, false, year, month); });
}

int AmountDecimals() { return PayrollSession().ZDSVal[zdstTutar]; }
double RoundAmount(double value) { return RoundDecimal(value, AmountDecimals()); }

int CompareTextForDb(const QString& a, const QString& b) {
    return IsSqlServer() ? CompareTurkishIgnoringCase(a.trimmed(), b.trimmed())
                         : CompareTurkish(a.trimmed(), b.trimmed());
}
