#pragma once

#include <optional>
#include <vector>

#include "platform/runtime/date_time.h"

enum TDatePolicy {
    dtpNone,
    dtpFirstDayofWeek,
    dtpLastDayofWeek,
    dtpFirstDayofMonth,
    dtpLastDayofMonth,
    dtpFirstDayofYear,
    dtpLastDayofYear,
    dtpDayofMonth,
    dtpDayofWeek,
    dtpToday,
};
enum TDayPolicy { dpNone, dpConst, dpPozitif, dpNegative };

QString DatePolicyToString(TDatePolicy policy);
QString DayPolicyToString(TDayPolicy policy);

// A date of a template that follows the calendar.
class TRaporTaslakDinamikTarih {
public:
    QString ControlName;  // empty for a restriction
    QString ControlClassName;
    QString Description;   // the control's label, or the restriction's line
    int KisitLbIndx = -1;  // the restriction
    int Tag = 0;           // which of its values

    TDatePolicy DatePolicy() const { return datePolicy_; }
    TDayPolicy DayPolicy() const { return dayPolicy_; }
    int ConstValue() const { return constValue_; }
    void SetDatePolicy(TDatePolicy policy);  // another one begins without days
    void SetDayPolicy(TDayPolicy policy);
    void SetConstValue(int value);
    bool UsesDayNumber() const { return datePolicy_ == dtpDayofMonth || datePolicy_ == dtpDayofWeek; }

    TDateTime Calculate(TDateTime date) const;  // raises EConvertError for a day that the month lacks

    QString Serialize() const;
    static TRaporTaslakDinamikTarih Deserialize(const QString& text);

private:
    TDatePolicy datePolicy_ = dtpNone;
    TDayPolicy dayPolicy_ = dpNone;
    int constValue_ = 0;
};

struct TRaporTaslakDinamikTarihList : std::vector<TRaporTaslakDinamikTarih> {
    QString Serialize() const;
    static std::optional<TRaporTaslakDinamikTarihList> Deserialize(const QString& text);  // nothing when it is none
};
