#pragma once

#include <QString>

class TDataSet;

// What every program of the module needs: settings of the group "MIRVALEN", approved versions, the current company,
// rights for a period, and the rounding of amounts. Everything here refers to the calling thread's session.

bool MirvalenFlag(const char* key);
QString MirvalenText(const char* key);

bool GetSetting_CAKBCIKISTARKONTROLYOK();
bool GetSetting_K5763M20GIRISTARKONTROL();
bool GetSetting_AYCALGUN();
// Whether the setting is on with the value 2. Items without premium days then count 30 working days.
bool GetSetting_AYCALGUN2();
bool GetSetting_TUMKYKBRUTUCRETGUNCELLE();
bool GetSetting_DEVIRTEKRARINDAPRMSAKLA();
bool GetSetting_PUANTAJTEXTDOSYA();
QString GetPrgParam_PUANTAJTEXTDOSYA();
bool GetSetting_FARKISLEMISICILNOKONTROL();
bool GetSetting_GUNDEVAMSILINMESIN();
bool GetSetting_TCKIMLIKNOSERVISKONTROL();

bool IsVersionAtLeast301();
bool IsVersionAtLeast502();
bool IsVersionAtLeast5010();
bool IsVersionAtLeast5012();
bool IsVersionAtLeast4014();

// Whether the company's current payroll year is at least `year`.
bool IsYearAtLeast(const TDataSet& Sirket, int year);

QString CurrentCompany();
// While such an object exists, `company` is the calling thread's current company. It is for runs and reports of a head
// office over several companies. The session, which the clerk's windows share, stays as it is.
class InCompany {
public:
    explicit InCompany(const QString& company);
    ~InCompany();
    InCompany(const InCompany&) = delete;
    InCompany& operator=(const InCompany&) = delete;

private:
    QString before_;
};

// In a head office, puts the company's code before the text, because runs there work on several companies.
QString WithCompanyCode(const QString& company, const QString& text);

// "(ISYERI = '01')" of the current or the given company.
QString BuildWorkplaceFilter();
QString BuildWorkplaceFilter(const QString& Isyeri);

enum class ChangeKind { Insert = 0, Change = 1, Delete = 2 };
// Whether the user may change data of the current company's month in that program.
bool CheckProgramRight(int module, int program, ChangeKind kind, bool showMessage, int year, int month);
// The same for the running program, without a message.
bool RunningProgramMay(ChangeKind kind, int year, int month);

// Rounds to the decimals of amounts: 2, or none for the old currency.
double RoundAmount(double value);
int AmountDecimals();

// Compares two texts as the database does, ignoring blanks around them.
int CompareTextForDb(const QString& a, const QString& b);
