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

constexpr int LongestTextLength = 254;
const QString NotSentText = u"Gönderilmedi."_s;

// The log table and the spreadsheet columns that store the answers of one SGK service.
struct ResultPlaces {
    QStringView table, date, serviceDateColumn;
    int firstSheetColumn;
    bool hasWorkplaceColumn;
};
constexpr ResultPlaces EntryResultPlaces{u"TBLISEGIRISLOG", u"GIRISTAR", u"SRVGIRISTARIH", FirstEntryResultColumn,
                                         false};
constexpr ResultPlaces ExitResultPlaces{u"TBLISTENCIKISLOG", u"CIKISTAR", u"SRVCIKISTARIH", FirstExitResultColumn,
                                        true};

// SGK's answer for one record. Codes that are missing in the answer stay empty, because 0 means success.
struct Result {
    std::optional<qint64> errCode;
    QString errExp;
    std::optional<qint64> oprResult;
    QString oprExp, refCode, nameSurname;
    TDateTime date = 0;
    QString personNo, idTCNo, isyeriSicilNo;

    bool IsAccepted() const { return errCode == 0 && oprResult == 0; }
};

Result ReadResult(const std::optional<sigortaliIslemSonuclari>& answer) {
    if (!answer || (answer->hataKodu == 0 && answer->sonuclar.empty()))
        throw EWebError(u"SGK yanıt verdi, ancak bildirimi kabul edip etmediğini yazmadı."_s);
    Result result{answer->hataKodu, answer->hataAciklamasi.left(LongestTextLength)};
    if (answer->sonuclar.empty()) return result;
    const sigortaliSonuc& outcome = answer->sonuclar.front();
    result.oprResult = outcome.islemSonucu;
    result.oprExp = outcome.islemAciklamasi.left(LongestTextLength);
    if (outcome.islemSonucu == 0) result.refCode = QString::number(outcome.referansKodu);
    result.nameSurname = outcome.adSoyad.left(LongestTextLength);
    result.date = ParseSgkDate(outcome.tarih);
    if (outcome.sicilno != u"0") result.personNo = outcome.sicilno.left(30);
    if (outcome.tcKimlikNo > 0) result.idTCNo = QString::number(outcome.tcKimlikNo).left(11);
    result.isyeriSicilNo = outcome.isyeriSicil.left(30);
    return result;
}

void WriteResultCells(TExcelWriter& sheet, const ResultPlaces& places, int row, const Result& result) {
    const int first = places.firstSheetColumn;
    if (result.errCode) sheet.WriteToCellAsNumber(row, first, QString::number(*result.errCode));
    sheet.WriteToCell(row, first + 1, result.errExp);
    if (result.oprResult) sheet.WriteToCellAsNumber(row, first + 2, QString::number(*result.oprResult));
    sheet.WriteToCell(row, first + 3, result.oprExp);
    sheet.WriteToCell(row, first + 4, result.refCode);
    sheet.WriteToCell(row, first + 5, result.nameSurname);
    if (result.date > 0) sheet.WriteToCellAsDate(row, first + 6, DateToText(result.date));
    sheet.WriteToCell(row, first + 7, result.personNo);
    sheet.WriteToCell(row, first + 8, result.idTCNo);
    if (places.hasWorkplaceColumn) sheet.WriteToCell(row, first + 9, result.isyeriSicilNo);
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
        Raw(places.table.toString()), Raw(places.date.toString()), Raw(places.serviceDateColumn.toString()),
        Raw(places.hasWorkplaceColumn ? u", ISYERISICIL"_s : QString()), month.company, record.sicilNo, month.year,
        month.month, SqlDate(record.date), code(result.errCode), result.errExp, code(result.oprResult), result.oprExp,
        result.refCode, result.nameSurname, result.date > 0 ? SqlValue(SqlDate(result.date)) : null, result.personNo,
        result.idTCNo, SqlDate(Now(), true), PayrollSession().Zelvar_User_Name(),
        Raw(places.hasWorkplaceColumn ? Sql(u", %1", result.isyeriSicilNo) : QString())));
}

QString EmploymentRowPrefix(int row, const EmploymentRecord& record) {
    return u"SIRA NO: %1, SİCİL NO: %2"_s.arg(QString::number(row), record.sicilNo);
}

// Checks all records. If any has errors, nothing may be sent: writes the errors to a file and returns the file's name.
template <class Record>
QString WriteFindingsFile(std::span<const Record> records, const EmploymentBatch& batch,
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

// Sends one record. Returns the reason if the batch can't continue, otherwise an empty text.
template <class Call>
QString SendRecord(const EmploymentRecord& record, int row, const ResultPlaces& places, TExcelWriter& sheet,
                   BatchOutcome& outcome, Call call) {
    Result result;
    QString reasonOfInterruption;
    try {
        result = ReadResult(call());
        ++(result.IsAccepted() ? outcome.acceptedCount : outcome.refusedCount);
    } catch (const ESOAPNotSent& error) {
        return NotSentText + u' ' + error.Message();
    } catch (const Exception& error) {
        reasonOfInterruption =
            u"Sonuç bilinmiyor: SGK bu bildirimi almış olabilir. Yeniden göndermeden önce SGK'nın internet "
            "sayfasından denetleyiniz. "_s +
            error.Message();
        result.errExp = reasonOfInterruption.left(LongestTextLength);
    }
    WriteResultCells(sheet, places, row, result);
    try {
        LogResult(places, record, result);
    } catch (const Exception& error) {
        reasonOfInterruption +=
            u" Bu bildirimin sonucu yalnız dosyaya yazıldı, programa kaydedilemedi. Nedeni: "_s + error.Message();
    }
    return reasonOfInterruption.trimmed();
}

template <class Record, class Call>
BatchOutcome SendAll(std::span<const Record> records, const EmploymentBatch& batch, const ResultPlaces& places,
                     Call call) {
    for (int i = 0; i < std::ssize(records); ++i)
        WriteResultCells(batch.sheet, places, FirstEmploymentRow + i, {.errExp = NotSentText});
    BatchOutcome outcome;
    int row = FirstEmploymentRow;
    for (const Record& record : records) {
        if (batch.show) batch.show(record.workplace->month.company + u' ' + record.sicilNo);
        const QString reasonOfInterruption =
            SendRecord(record, row, places, batch.sheet, outcome, [&] { return call(record); });
        if (!reasonOfInterruption.isEmpty()) {
            outcome.reasonOfInterruption = EmploymentRowPrefix(row, record) + u"\r\n"_s + reasonOfInterruption;
            if (&record != &records.back())
                outcome.reasonOfInterruption += u"\r\nBundan sonraki bildirimler gönderilmedi."_s;
            break;
        }
        ++row;
    }
    return outcome;
}

}  // namespace

BatchOutcome SendEmploymentEntries(std::span<const zelSrvEmpInRec> entries, const EmploymentBatch& batch) {
    if (const QString file = WriteFindingsFile(entries, batch, CheckEmploymentEntry); !file.isEmpty())
        return {.findingsFile = file};
    const WS_SgkIseGiris port = GetWS_SgkIseGiris();
    return SendAll(entries, batch, EntryResultPlaces,
                   [&](const zelSrvEmpInRec& entry) { return port.iseGirisKaydet(EntryRequest(entry)); });
}

BatchOutcome SendEmploymentExits(std::span<const zelSrvEmpOutRec> exits, const EmploymentBatch& batch) {
    if (const QString file = WriteFindingsFile(exits, batch, CheckEmploymentExit); !file.isEmpty())
        return {.findingsFile = file};
    const WS_SgkIstenCikis port = GetWS_SgkIstenCikis();
    return SendAll(exits, batch, ExitResultPlaces,
                   [&](const zelSrvEmpOutRec& exit) { return port.istenCikisKaydet(ExitRequest(exit)); });
}
