#include "module/sgk_online/employment/employment_services.h"

#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/reports/excel_writer.h"
#include "module/common/payroll_session.h"
#include "module/sgk_online/declarations.h"
#include "module/sgk_online/employment/employment_files.h"
#include "module/sgk_online/employment/employment_requests.h"
#include "platform/runtime/clock.h"
#include "platform/services/text_file.h"

namespace {

constexpr int LongestText = 254;
const QString NotSent = u"Gönderilmedi."_s;

// Where the answers of one service are kept.
struct ResultPlaces {
    QStringView table, date, serviceDate;
    int firstColumn;
    bool hasWorkplace;
};
constexpr ResultPlaces OfEntries{u"TBLISEGIRISLOG", u"GIRISTAR", u"SRVGIRISTARIH", FirstEntryResultColumn, false};
constexpr ResultPlaces OfExits{u"TBLISTENCIKISLOG", u"CIKISTAR", u"SRVCIKISTARIH", FirstExitResultColumn, true};

// A code that didn't come stays empty: 0 would read as success.
struct Result {
    std::optional<qint64> errCode;
    QString errExp;
    std::optional<qint64> oprResult;
    QString oprExp, refCode, nameSurname;
    TDateTime date = 0;
    QString personNo, idTCNo, isyeriSicilNo;

    bool IsAccepted() const { return errCode == 0 && oprResult == 0; }
};

Result ResultOf(const std::optional<sigortaliIslemSonuclari>& answer) {
    if (!answer || (answer->hataKodu == 0 && answer->sonuclar.empty()))
        throw EWebError(u"SGK'nın yanıtında işlem sonucu yok."_s);
    Result result{answer->hataKodu, answer->hataAciklamasi.left(LongestText)};
    if (answer->sonuclar.empty()) return result;
    const sigortaliSonuc& outcome = answer->sonuclar.front();
    result.oprResult = outcome.islemSonucu;
    result.oprExp = outcome.islemAciklamasi.left(LongestText);
    if (outcome.islemSonucu == 0) result.refCode = QString::number(outcome.referansKodu);
    result.nameSurname = outcome.adSoyad.left(LongestText);
    result.date = ParseSgkDate(outcome.tarih);
    if (outcome.sicilno != u"0") result.personNo = outcome.sicilno.left(30);
    if (outcome.tcKimlikNo > 0) result.idTCNo = QString::number(outcome.tcKimlikNo).left(11);
    result.isyeriSicilNo = outcome.isyeriSicil.left(30);
    return result;
}

void WriteResultCells(TExcelWriter& sheet, const ResultPlaces& places, int row, const Result& result) {
    const int first = places.firstColumn;
    if (result.errCode) sheet.WriteToCellAsNumber(row, first, QString::number(*result.errCode));
    sheet.WriteToCell(row, first + 1, result.errExp);
    if (result.oprResult) sheet.WriteToCellAsNumber(row, first + 2, QString::number(*result.oprResult));
    sheet.WriteToCell(row, first + 3, result.oprExp);
    sheet.WriteToCell(row, first + 4, result.refCode);
    sheet.WriteToCell(row, first + 5, result.nameSurname);
    if (result.date > 0) sheet.WriteToCellAsDate(row, first + 6, DateToText(result.date));
    sheet.WriteToCell(row, first + 7, result.personNo);
    sheet.WriteToCell(row, first + 8, result.idTCNo);
    if (places.hasWorkplace) sheet.WriteToCell(row, first + 9, result.isyeriSicilNo);
}

void LogResult(const ResultPlaces& places, const EmploymentRecord& record, const Result& result) {
    const Raw null{u"NULL"_s};
    const auto code = [&](const std::optional<qint64>& number) { return number ? SqlValue(*number) : null; };
    const CompanyMonth& month = record.workplace->month;
    ExecuteSql(Sql(
        u"INSERT INTO %1 (ISYERI, SICILNO, YIL, AY, %2, HATAKODU, HATAACK, ISLEMSONUCU, ISLEMACK, REFKOD, ADSOYAD, %3, "
        "SRVSICILNO, SRVTCNO, KAYITTARIHI, KAYITYAPANKUL%4) VALUES (%5, %6, %7, %8, %9, %10, %11, %12, %13, %14, %15, "
        "%16, "
        "%17, %18, %19, %20%21)",
        Raw(places.table.toString()), Raw(places.date.toString()), Raw(places.serviceDate.toString()),
        Raw(places.hasWorkplace ? u", ISYERISICIL"_s : QString()), month.company, record.sicilNo, month.year,
        month.month, SqlDate(record.date), code(result.errCode), result.errExp, code(result.oprResult), result.oprExp,
        result.refCode, result.nameSurname, result.date > 0 ? SqlValue(SqlDate(result.date)) : null, result.personNo,
        result.idTCNo, SqlDate(Now(), true), PayrollSession().Zelvar_User_Name(),
        Raw(places.hasWorkplace ? Sql(u", %1", result.isyeriSicilNo) : QString())));
}

QString EmploymentRowPrefix(int row, const EmploymentRecord& record) {
    return u"SIRA NO: %1, SİCİL NO: %2"_s.arg(QString::number(row), record.sicilNo);
}

// The whole batch is held back while any record has a finding. Gives the file that has them.
template <class Record>
QString FileWithFindings(std::span<const Record> records, const EmploymentBatch& batch,
                         QStringList (*check)(const Record&)) {
    QString lines;
    int row = FirstEmploymentRow;
    for (const Record& record : records) {
        if (!record.workplace->credentials)
            RaiseWarning(u"İşyeri: %1\r\n%2"_s.arg(record.workplace->month.company, IncompleteCredentialsText()));
        for (const QString& finding : check(record))
            lines += EmploymentRowPrefix(row, record) + u"\r\n"_s + finding + u"\r\n"_s;
        ++row;
    }
    if (lines.isEmpty()) return {};
    const QString file =
        batch.filePrefix + QString::asprintf("_%02d%04d_HATA.TXT", batch.month.month, batch.month.year);
    WriteTextFile(file, lines);
    return file;
}

// Gives the reason why the batch can't go on, if there is one.
template <class Call>
QString SendOne(const EmploymentRecord& record, int row, const ResultPlaces& places, TExcelWriter& sheet,
                BatchOutcome& outcome, Call call) {
    Result result;
    QString interruption;
    try {
        result = ResultOf(call());
        ++(result.IsAccepted() ? outcome.accepted : outcome.refused);
    } catch (const ESOAPNotSent& error) {
        return NotSent + u' ' + error.Message();
    } catch (const Exception& error) {
        interruption =
            u"Sonuç bilinmiyor: bildirim SGK'ya ulaşmış olabilir. SGK'nın internet sayfasından "
            "denetleyiniz. "_s +
            error.Message();
        result.errExp = interruption.left(LongestText);
    }
    WriteResultCells(sheet, places, row, result);
    try {
        LogResult(places, record, result);
    } catch (const Exception& error) {
        interruption += u" Bu satırın sonucu dosyaya yazıldı, ancak veritabanına kaydedilemedi: "_s + error.Message();
    }
    return interruption.trimmed();
}

template <class Record, class Call>
BatchOutcome SendAll(std::span<const Record> records, const EmploymentBatch& batch, const ResultPlaces& places,
                     Call call) {
    for (int i = 0; i < std::ssize(records); ++i)
        WriteResultCells(batch.sheet, places, FirstEmploymentRow + i, {.errExp = NotSent});
    BatchOutcome outcome;
    int row = FirstEmploymentRow;
    for (const Record& record : records) {
        if (batch.show) batch.show(record.workplace->month.company + u' ' + record.sicilNo);
        const QString interruption = SendOne(record, row, places, batch.sheet, outcome, [&] { return call(record); });
        if (!interruption.isEmpty()) {
            outcome.interruption = EmploymentRowPrefix(row, record) + u"\r\n"_s + interruption;
            if (&record != &records.back()) outcome.interruption += u"\r\nSonraki satırlar gönderilmedi."_s;
            break;
        }
        ++row;
    }
    return outcome;
}

}  // namespace

BatchOutcome SendEmploymentEntries(std::span<const zelSrvEmpInRec> entries, const EmploymentBatch& batch) {
    if (const QString file = FileWithFindings(entries, batch, CheckEmploymentEntry); !file.isEmpty())
        return {.findingsFile = file};
    const WS_SgkIseGiris port = GetWS_SgkIseGiris();
    return SendAll(entries, batch, OfEntries,
                   [&](const zelSrvEmpInRec& entry) { return port.iseGirisKaydet(EntryRequest(entry)); });
}

BatchOutcome SendEmploymentExits(std::span<const zelSrvEmpOutRec> exits, const EmploymentBatch& batch) {
    if (const QString file = FileWithFindings(exits, batch, CheckEmploymentExit); !file.isEmpty())
        return {.findingsFile = file};
    const WS_SgkIstenCikis port = GetWS_SgkIstenCikis();
    return SendAll(exits, batch, OfExits,
                   [&](const zelSrvEmpOutRec& exit) { return port.istenCikisKaydet(ExitRequest(exit)); });
}
