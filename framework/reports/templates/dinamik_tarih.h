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

// A date in a template that follows the calendar, such as the first day of the current month.
class TRaporTaslakDinamikTarih {
public:
    QString ControlName;  // empty for a restriction
    QString ControlClassName;
    QString Description;   // label of the control, or caption of the restriction line
    int KisitLbIndx = -1;  // line of the restriction; -1 for a control
    int Tag = 0;           // 0 or 1: first or second value of the restriction

    TDatePolicy DatePolicy() const { return datePolicy_; }
    TDayPolicy DayPolicy() const { return dayPolicy_; }
    int ConstValue() const { return constValue_; }
    void SetDatePolicy(TDatePolicy policy);  // a new policy resets the day policy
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
    static std::optional<TRaporTaslakDinamikTarihList> Deserialize(const QString& text);  // nothing for an invalid text
};
