/*
 * Turns a raw error text into a plain message and, when something was left out, the whole text as
 * details. SplitErrorText first cuts out SQL statements and then takes the rest line by line:
 * origin lines vanish, database errors become a sentence chosen by number or state, file and
 * column errors are shortened, and other lines stay. The statements are those that
 * MarkAsErrorDetail recorded, in a list that threads share under a mutex. So a statement must be
 * marked before the text is split.
 */
#include "framework/foundation/error_text.h"

#include <QRegularExpression>
#include <QStringList>
#include <mutex>

#include "framework/foundation/secrets.h"

namespace {

std::mutex mutex;
QStringList latestMarkedDetails;  // newest first

QString WithoutCarriageReturns(QString text) { return text.remove(u'\r').trimmed(); }

QString WithoutMarkedDetails(QString text) {
    const std::lock_guard lock(mutex);
    for (const QString& detail : latestMarkedDetails) text.remove(detail);
    // What is left behind this marker is a statement whose end is unknown, so the rest of the text
    // goes too: "Hata DBQuery : SELECT 1" leaves "Hata ".
    const qsizetype unknown = text.indexOf(u"DBQuery : ");
    return unknown < 0 ? text : text.first(unknown);
}

// Explains an error by its SQL Server number. The embedded database uses the same numbers.
QString DescribeDatabaseError(const QString& description, QStringView state, int number) {
    // Listed numbers decide alone. The state counts only in the default branch: state 08001 with
    // number 0 reports an unreachable server.
    switch (number) {
        case 1105:
        case 1222:
        case 50000: return description;  // readable already: a full disk, who holds the lock, or a broken rule
        case 515: return u"Kayıt yapılmadı, çünkü zorunlu bir alan boş. Boş alanları doldurup yeniden deneyiniz."_s;
        case 547:
            return u"İşlem yapılamadı. Siliyorsanız kayıt başka yerde kullanılıyor; kaydediyorsanız girdiğiniz "
                   "kodları kontrol ediniz."_s;
        case 824: return u"Veritabanı dosyası bozuk. Sistem yöneticinize başvurunuz."_s;
        case 948: {  // a file of another version or program; removes the details behind ";" or ":"
            static const QRegularExpression behind(u"[;:].*"_s);
            return QString(description).replace(behind, u"."_s);
        }
        case 1205:
            return u"Aynı anda başka bir kullanıcı da kayıt yaptığı için işleminiz kaydedilmedi. Yeniden deneyiniz."_s;
        case 2601:
        case 2627:
            return u"Kayıt yapılmadı, çünkü aynı kod, numara ya da tarihle daha önce yapılmış bir kayıt var. O kaydı "
                   "kontrol ediniz."_s;
        case 2628:
        case 8152:
            return u"Kayıt yapılmadı, çünkü alanlardan birindeki metin çok uzun. Metni kısaltıp yeniden deneyiniz."_s;
        case 3906: return u"Kayıt yapılamadı: veritabanı değişikliğe kapalı. Sistem yöneticinize başvurunuz."_s;
        case 4060: return u"Veritabanı açılamadı. Sistem yöneticinize başvurunuz."_s;
        case 18456:
            return u"Veritabanına girilemedi: kullanıcı adı ya da şifre kabul edilmedi. Sistem yöneticinize "
                   "başvurunuz."_s;
        default:
            if (state.startsWith(u"08")) return u"Veritabanı sunucusuna ulaşılamıyor. Biraz sonra yeniden deneyiniz."_s;
            if (state.startsWith(u"HYT"))
                return u"Veritabanı zamanında yanıt vermedi. Biraz sonra yeniden deneyiniz."_s;
            return u"Veritabanı hata verdi, işlem tamamlanamadı. Sistem yöneticinize başvurunuz."_s;
    }
}

}  // namespace

void MarkAsErrorDetail(const QString& part) {
    constexpr int maxKept = 16;
    const std::lock_guard lock(mutex);
    // Stored without carriage returns, as SplitErrorText prepares its text. Otherwise a statement
    // with several lines would not be found in it.
    latestMarkedDetails.prepend(WithoutCarriageReturns(part));
    // The seventeenth entry pushes out the oldest. That statement is then cut only if "DBQuery : "
    // stands before it.
    if (latestMarkedDetails.size() > maxKept) latestMarkedDetails.removeLast();
}

ErrorText SplitErrorText(const QString& text) {
    static const QRegularExpression origin(uR"(^(File (Path|Name|Ver)=|DLLName=|XGrid - Open|OnAfterConnect:))"_s);
    // "Hata (ZelvarMS-23000,547)" gives the description "Hata ", state 23000 and number 547.
    // "(ZelvarADO)" has neither state nor number, so the number becomes 0 and the general sentence
    // is used.
    static const QRegularExpression databaseError(uR"(^(.*)\(Zelvar(?:ADO|(?:MS|ORA)-(\w*),(-?\d+))\)\s*$)"_s);
    // Keeps the file's name without its folder: "Dosya okunamadı: C:\Veri\a.txt" becomes "Dosya
    // okunamadı: a.txt".
    static const QRegularExpression fileError(uR"(^(.*Dosya (?:yazılamadı|okunamadı): ).*[/\\](.+)$)"_s);
    // Drops the column's name: "TUTAR: 'abc' geçerli bir sayı değil" becomes "'abc' geçerli bir
    // sayı değil".
    static const QRegularExpression columnError(uR"(^[A-Z][A-Z0-9_]*: (\S+ sayısı .*|'.*' geçerli bir .*)$)"_s);
    const QString whole = WithoutCarriageReturns(text);
    const QString rest = WithoutMarkedDetails(whole);
    bool namesOrigin = false;
    bool hidesDetails = rest != whole;
    QStringList lines;
    for (const QString& line : rest.split(u'\n')) {
        if (line.contains(origin)) {
            namesOrigin = true;
        } else if (const auto found = databaseError.match(line); found.hasMatch()) {
            hidesDetails = true;
            const QString words =
                DescribeDatabaseError(found.captured(1), found.capturedView(2), found.captured(3).toInt());
            // Several database errors often lead to the same sentence, which is shown once.
            if (!lines.contains(words)) lines.append(words);
        } else if (const auto file = fileError.match(line); file.hasMatch()) {
            hidesDetails = true;
            lines.append(file.captured(1) + file.captured(2));
        } else if (const auto refusal = columnError.match(line); refusal.hasMatch()) {
            hidesDetails = true;
            lines.append(refusal.captured(1));
        } else {
            lines.append(line);
        }
    }
    // Nothing was left out, so the text is returned untouched, with its carriage returns, and
    // needs no details.
    if (!hidesDetails && !namesOrigin) return {text, {}};
    const QString plain = lines.join(u"\r\n"_s).trimmed();
    // The plain part is empty when the text held only statements and origin lines; a general
    // sentence then stands in. The details come from the original text, not from the shortened
    // one.
    return {plain.isEmpty() ? u"İşlem tamamlanamadı: kayıt başka yerde kullanılıyor olabilir. Kullanılmıyorsa sistem "
                              "yöneticinize başvurunuz."_s
                            : plain,
            WithoutSecrets(text), !hidesDetails};
}
