#include "framework/messaging/service_dates.h"

#include <QLocale>
#include <QTime>

#include "platform/runtime/clock.h"

namespace {

QString FormatInvariant(const QString& pattern, TDateTime moment) {
    return FormatDateTime(pattern, moment, FormatSettings::Invariant());
}

// Longer tokens come first, because the first one that fits is used.
constexpr QStringView Tokens[] = {u"DDDD", u"MMMM", u"YYYY", u"AMPM", u"DDD", u"MMM", u"YYY", u"ZZZ", u"AMP",
                                  u"DD",   u"MM",   u"YY",   u"HH",   u"NN",  u"SS",  u"ZZ",  u"AP",  u"AM"};

class MaskedDateReader {
public:
    explicit MaskedDateReader(const QString& text) : rest_(UpperTurkish(text)) {}

    void Read(QStringView token) {
        if (token == u"DD") date_.day = ReadNumber(2);
        if (token == u"DDD") ReadCharacters(3);
        if (token == u"DDDD") ReadName(&QLocale::dayName, 7, QLocale::LongFormat);
        if (token == u"MM") date_.month = ReadNumber(2);
        if (token == u"MMM") date_.month = ReadName(&QLocale::monthName, 12, QLocale::ShortFormat);
        if (token == u"MMMM") date_.month = ReadName(&QLocale::monthName, 12, QLocale::LongFormat);
        if (token == u"YY") date_.year = AddCentury(ReadNumber(2));
        if (token == u"YYYY") date_.year = ReadNumber(4);
        if (token == u"HH") time_.hour = ReadNumber(2);
        if (token == u"NN") time_.minute = ReadNumber(2);
        if (token == u"SS") time_.second = ReadNumber(2);
        if (token.startsWith(u'Z')) time_.millisecond = ReadNumber(3);
        if (token == u"AP") isAfternoon_ = ReadCharacters(1) != u"A";
        if (token.startsWith(u"AM")) isAfternoon_ = ReadCharacters(2) != u"AM";
    }
    void SkipSeparator() {
        if (rest_.size() > 1) ReadCharacters(1);
    }

    TDateTime Value() const {
        const int hour = isAfternoon_ && time_.hour < 12 ? time_.hour + 12 : time_.hour;
        if (!IsValidDate(date_.year, date_.month, date_.day) ||
            !QTime::isValid(hour, time_.minute, time_.second, time_.millisecond))
            return 0;
        return EncodeDate(date_.year, date_.month, date_.day) +
               EncodeTime(hour, time_.minute, time_.second, time_.millisecond);
    }

private:
    QString ReadCharacters(qsizetype count) { return std::exchange(rest_, rest_.mid(count)).left(count); }
    int ReadNumber(int digits) { return ReadCharacters(digits).toInt(); }

    // The number of the longest name that fits: "Cumartesi" (Saturday) begins with "Cuma" (Friday).
    int ReadName(QString (QLocale::*nameOf)(int, QLocale::FormatType) const, int count, QLocale::FormatType format) {
        static const QLocale turkish(QLocale::Turkish);
        int found = 0;
        qsizetype length = 0;
        for (int number = 1; number <= count; ++number) {
            const QString name = UpperTurkish((turkish.*nameOf)(number, format));
            if (name.size() > length && rest_.startsWith(name))
                std::tie(found, length) = std::pair(number, name.size());
        }
        ReadCharacters(length);
        return found;
    }

    static int AddCentury(int year) {
        const int century = DecodeDate(Today()).year / 100 * 100;
        return year + (year < ProcessFormat().twoDigitYearWindow ? century : century - 100);
    }

    QString rest_;
    DateParts date_{1, 1, 1};
    TimeParts time_;
    bool isAfternoon_ = false;
};

}  // namespace

QString FormatIsoDateTime(TDateTime moment) { return FormatInvariant(u"yyyy-mm-dd\"T\"hh:nn:ss"_s, moment); }
QString FormatServiceDateTime(TDateTime moment) { return FormatInvariant(u"yyyy-mm-dd hh:nn"_s, moment); }
QString FormatServiceDate(TDateTime date) { return FormatInvariant(u"yyyy-mm-dd"_s, date); }

TDateTime ParseDateTimeByMask(const QString& mask, const QString& text) {
    MaskedDateReader date(text);
    for (QString rest = UpperAscii(mask); rest.size() > 1;) {
        const auto token = std::ranges::find_if(Tokens, [&](QStringView each) { return rest.startsWith(each); });
        const bool isToken = token != std::end(Tokens);
        isToken ? date.Read(*token) : date.SkipSeparator();
        rest.remove(0, isToken ? token->size() : 1);
    }
    return date.Value();
}

QString FormatServiceMoment(TDateTime moment) { return FormatIsoDateTime(moment).replace(u'T', u' '); }

TDateTime ParseServiceMoment(const QString& text) {
    constexpr int lastYearOfNoDate = 2001;
    constexpr qsizetype upToSeconds = 19;
    const auto moment = IsoToDate(text.left(upToSeconds).replace(u'T', u' '));
    return moment && DecodeDate(*moment).year > lastYearOfNoDate ? *moment : NoServiceDate;
}
