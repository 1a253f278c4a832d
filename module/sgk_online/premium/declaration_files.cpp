#include "module/sgk_online/premium/declaration_files.h"

#include "framework/data/conn_transactions.h"
#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/reports/excel_writer.h"
#include "module/common/file_text.h"
#include "module/common/payroll_text.h"
#include "module/sgk_online/declarations.h"
#include "platform/runtime/number_text.h"
#include "platform/services/text_file.h"

namespace {

// --- The columns ---

enum class Content { Text, Count, AmountText, Amount };  // the spreadsheet stores an AmountText as text

struct Column {
    QStringView heading;
    double width;
    Content content = Content::Text;
    bool isRightAligned = content != Content::Text;
    int headingTextNumber = 0;
};
constexpr double NarrowWidth = 14, MediumWidth = 16.43, WideWidth = 25.71;
constexpr Column WithNumberedHeading(int text, double width, Content content = Content::Text) {
    return {.width = width, .content = content, .headingTextNumber = text};
}
constexpr Column Columns[] = {
    {u"Belge Mahiyeti", WideWidth},
    WithNumberedHeading(1727, NarrowWidth),
    {u"Düzenlemeye Esas Kanun No", WideWidth},
    {u"Yeni Unite Kodu", MediumWidth},
    {u"Eski Unite Kodu", MediumWidth},
    {u"İşyeri Sıra Numarası", NarrowWidth},
    {u"İl Kodu", 10.43},
    {u"Alt Işveren Numarası", NarrowWidth},
    {u"Sosyal Güvenlik Sicil No", WideWidth},
    WithNumberedHeading(1617, WideWidth),
    WithNumberedHeading(164, MediumWidth),
    WithNumberedHeading(582, MediumWidth),
    {u"Prim Ödeme Günü", NarrowWidth, Content::Count},
    {u"Uzaktan Çalışma Gün", NarrowWidth, Content::Count},
    {u"Hakedilen Ücret", NarrowWidth, Content::AmountText},
    {u"Prim İkramiye", NarrowWidth, Content::AmountText},
    {u"İşe Giriş Gün", NarrowWidth, Content::Text, true},
    {u"İşe Giriş Ay", NarrowWidth, Content::Text, true},
    {u"İşten Cıkış Gün", NarrowWidth, Content::Text, true},
    {u"İşten Cıkış Ay", NarrowWidth, Content::Text, true},
    {u"İşten Cıkış Nedeni", MediumWidth},
    {u"Eksik Gün Sayısı", MediumWidth, Content::Text, true},
    {u"Eksik Gün Nedeni", MediumWidth},
    WithNumberedHeading(14274, NarrowWidth),
    {u"Rap Çalıştı", NarrowWidth},
    {u"Tahakkuk Nedeni", MediumWidth},
    {u"Hizmet Dönem Ay", MediumWidth},
    {u"Hizmet Dönem Yıl", MediumWidth, Content::Text, true},
    {u"Gelir Vergisinden Muaf Mı", WideWidth},
    WithNumberedHeading(1528, WideWidth, Content::Amount),
    {u"Gelir Vergisi Engellilik Oranı", WideWidth, Content::Count},
    {u"Hesaplanan Gelir Vergisi", WideWidth, Content::Amount},
    {u"Asgari Ücret İstisna GV Tutarı", WideWidth, Content::Amount},
    {u"Gelir Vergisi Kesintisi", WideWidth, Content::Amount},
    {u"Asgari Ücret İstisna DV Tutarı", WideWidth, Content::Amount},
    {u"Damga Vergisi Kesintisi", WideWidth, Content::Amount},
};
constexpr int ColumnCount = std::size(Columns);
constexpr int MissingDaysColumn = 22;

// Returns the values of a row for all columns. Numbers have a decimal point.
std::array<QString, ColumnCount> ColumnValues(const TBORDROData& period, const TBILDIRGELERData& document,
                                              const TSIGORTALIData& row) {
    const RegistryParts workplace(row.ISYERISICIL);
    return {period.BELGEMAHIYET(),
            document.BELGETURU,
            document.KANUN,
            workplace.YENIUNITEKODU,
            workplace.ESKIUNITEKODU,
            workplace.ISYERISIRANO,
            workplace.ILKODU,
            row.ISYERIARACINO,
            row.SIGORTALISICIL,
            row.TCKNO,
            row.AD,
            row.SOYAD,
            QString::number(row.GUN),
            QString::number(row.UZAKCALISMAGUN),
            PlainNumber(row.HAKEDILENUCRET()),
            row.PRIM_IKRAMIYE,
            row.GIRISGUN_GUN(),
            row.GIRISGUN_AY(),
            row.CIKISGUN_GUN(),
            row.CIKISGUN_AY(),
            row.ISTENCIKISNEDENI,
            row.EKSIKGUNSAYISI,
            row.EKSIKGUNNEDENI,
            row.MESLEKKOD.value_or(QString()),
            row.RAPCALISTI,
            period.TAHAKKUKNEDENI(),
            QString::number(period.DONEMAY).rightJustified(2, u'0'),
            QString::number(period.DONEMYIL),
            row.GELIRVERGIMUAF,
            PlainNumber(row.GELIRVERGIMATRAH),
            QString::number(row.GELIRVERGIENGELLILIKORANI),
            PlainNumber(row.HESAPLANANGV),
            PlainNumber(row.ASGARIUCRETISTISNAGVTUT),
            PlainNumber(row.GELIRVERGIKESINTI),
            PlainNumber(row.ASGARIUCRETISTISNADVTUT),
            PlainNumber(row.DAMGAVERGIKESINTI)};
}

bool IsAmount(const Column& column) {
    return column.content == Content::Amount || column.content == Content::AmountText;
}

// --- The text file ---

QString FormatTextField(const Column& column, QString value) {
    if (IsAmount(column) && !value.isEmpty()) return FormatDeclarationAmount(value.toDouble(), u',');
    // A tab or line break in a name would shift the columns behind it.
    return value.replace(u'\t', u' ').replace(u'\r', u' ').replace(u'\n', u' ');
}

QString DeclarationText(const TAYLIKBILDIRGELERData& data) {
    QString text;
    data.ForEachRow([&](const TBILDIRGELERData& document, const TSIGORTALIData& row) {
        const auto values = ColumnValues(data.BORDROData, document, row);
        for (int i = 0; i < ColumnCount; ++i)
            text += FormatTextField(Columns[i], values[size_t(i)]) + (i + 1 < ColumnCount ? u"\t"_s : u"\r\n"_s);
    });
    return text;
}

// --- The withholding rows ---

QString BuildMuhtasarDeleteSql(const TBORDROData& period, const TSIGORTALIData& row) {
    return Sql(
        u"DELETE FROM TBLMUHTASAR WHERE DONEMYIL = %1 AND DONEMAY = %2 AND SICILNO = %3 AND ISYERI = %4 AND "
        "BELGEMAHIYET = %5",
        period.DONEMYIL, period.DONEMAY, row.SICILNO, row.ISYERI, period.BELGEMAHIYET());
}

QString BuildMuhtasarInsertSql(const TBORDROData& period, const TBILDIRGELERData& document, const TSIGORTALIData& row) {
    const RegistryParts workplace(row.ISYERISICIL);
    const std::optional<qint64> missingDays = row.EKSIKGUNSAYISI.isEmpty() ? 0 : ParseInt(row.EKSIKGUNSAYISI);
    if (!missingDays)
        RaiseWarning(
            u"%1 sicil numaralı personelin eksik gün sayısı tam sayı değil: %2. Günlerini 24 numaralı "
            "programda düzeltiniz."_s.arg(row.SICILNO, row.EKSIKGUNSAYISI));
    return Sql(
        u"INSERT INTO MUHTASAR (ISYERI, SICILNO, DONEMYIL, DONEMAY, BELGEMAHIYET, BELGETURU, SSKKANUN, YENIUNITEKODU, "
        "ESKIUNITEKODU, ISYERISIRANO, ILKODU, ARACINO, SIGORTALISICIL, TCKNO, ADI, SOYADI, GUN, HAKEDILENUCRET, "
        "PRIMIKRAMIYE, GIRISGUN, GIRISAY, CIKISGUN, CIKISAY, ISTENCIKISNEDENI, EKSIKGUNSAYISI, EKSIKGUNNEDENI, "
        "MESLEKKODU, RAPCALISTI, TAHAKKUKNEDENI, GELIRVERGIMUAF, ASGGECIND, GVMATRAHI, GVENGELLILIKORANI, GVKESINTI, "
        "UZAKCALISMAGUN, HESAPLANANGV, ASGARIUCRETISTISNAGVTUT, ASGARIUCRETISTISNADVTUT, DVKESINTI) VALUES (%1,%2,%3,"
        "%4,%5,%6,%7,%8,%9,%10,%11,%12,%13,%14,%15,%16,%17,%18,%19,%20,%21,%22,%23,%24,%25,%26,%27,%28,%29,%30,%31,%32,"
        "%33,%34,%35,%36,%37,%38,%39)",
        row.ISYERI, row.SICILNO, period.DONEMYIL, period.DONEMAY, period.BELGEMAHIYET(), document.BELGETURU,
        document.KANUN, workplace.YENIUNITEKODU, workplace.ESKIUNITEKODU, workplace.ISYERISIRANO, workplace.ILKODU,
        row.ISYERIARACINO, row.SIGORTALISICIL, row.TCKNO, row.AD, row.SOYAD, row.GUN, row.HAKEDILENUCRET(),
        row.PRIM_IKRAMIYE.toDouble(), row.GIRISGUN_GUN(), row.GIRISGUN_AY(), row.CIKISGUN_GUN(), row.CIKISGUN_AY(),
        row.ISTENCIKISNEDENI, *missingDays, row.EKSIKGUNNEDENI, row.MESLEKKOD.value_or(QString()), row.RAPCALISTI,
        period.TAHAKKUKNEDENI(), row.GELIRVERGIMUAF, row.ASGARIGECIMINDIRIMI, row.GELIRVERGIMATRAH,
        row.GELIRVERGIENGELLILIKORANI, row.GELIRVERGIKESINTI, row.UZAKCALISMAGUN, row.HESAPLANANGV,
        row.ASGARIUCRETISTISNAGVTUT, row.ASGARIUCRETISTISNADVTUT, row.DAMGAVERGIKESINTI);
}

// All earlier rows are deleted before any is inserted, because an employee may have several rows.
void WriteMuhtasarRows(const TAYLIKBILDIRGELERData& data) {
    TXQuery query(nullptr);
    data.ForEachRow([&](const TBILDIRGELERData&, const TSIGORTALIData& row) {
        query.Execute(BuildMuhtasarDeleteSql(data.BORDROData, row));
    });
    data.ForEachRow([&](const TBILDIRGELERData& document, const TSIGORTALIData& row) {
        query.Execute(BuildMuhtasarInsertSql(data.BORDROData, document, row));
    });
}

// --- The spreadsheet ---

void LayOutSheet(TExcelWriter& sheet) {
    sheet.ChangeSheetName(1, u"EBildirge"_s);
    sheet.SetRowsHeight(12);
    sheet.SetRowHeight(1, 18);
    sheet.Sheet().Format(WholeSheet, [](CellStyle& style) { style.font = {.name = u"Arial"_s, .size = 9}; });
    for (int number = 1; number <= ColumnCount; ++number) {
        const Column& column = Columns[number - 1];
        const QString name = GetExcelColumnName(number);
        const bool isWhole = column.content == Content::Count || number == MissingDaysColumn;
        sheet.SetColumnWidth(number, column.width);
        sheet.SetColumnDataType(name, IsAmount(column) ? u"#.##0,00"_s : isWhole ? u"0"_s : u"@"_s);
        sheet.SetColumnAlignment(name, column.isRightAligned ? xlRight : xlLeft, xlCenter);
    }
}

void WriteHeadings(TExcelWriter& sheet) {
    for (int number = 1; number <= ColumnCount; ++number) {
        const Column& column = Columns[number - 1];
        sheet.WriteToCell(1, number,
                          column.headingTextNumber ? PayrollText(column.headingTextNumber) : column.heading.toString());
    }
}

}  // namespace

void WriteDeclarationText(const TAYLIKBILDIRGELERData& data, const QString& path) {
    ConnTransaction transaction;
    WriteMuhtasarRows(data);
    WriteTextFile(path, DeclarationText(data));
    transaction.Commit();
}

QString WriteDeclarationSpreadsheet(const TAYLIKBILDIRGELERData& data, const QString& path,
                                    const TEBildirgeExcelParam& param) {
    TExcelWriter sheet(false);
    sheet.SaveFormat = FormatOfFile(path, param.ExcelSaveFormat);
    LayOutSheet(sheet);
    int line = 0;
    if (param.EbildirgeBaslik) {
        WriteHeadings(sheet);
        ++line;
    }
    data.ForEachRow([&](const TBILDIRGELERData& document, const TSIGORTALIData& row) {
        const auto values = ColumnValues(data.BORDROData, document, row);
        ++line;
        for (int i = 0; i < ColumnCount; ++i) {
            const QString& value = values[size_t(i)];
            if (Columns[i].content == Content::Count || Columns[i].content == Content::Amount)
                sheet.WriteToCellAsNumber(line, i + 1, FloatToText(value.toDouble()));
            else if (!value.isEmpty())
                sheet.WriteToCell(line, i + 1, value);
        }
    });
    sheet.DrawBorder(u"A1"_s, GetExcelColumnName(ColumnCount) + QString::number(line));
    if (!sheet.SaveAs(path))
        throw EStreamError(u"Dosya yazılamadı. Başka bir programda açıksa kapatıp yeniden deneyiniz: "_s + path);
    return sheet.SavedPath();
}
