// Provides the suite's design library for vouchers, with a single design.

#include "framework/foundation/amounts.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_text.h"
#include "framework/foundation/thread_session.h"
#include "framework/reports/rave_producer.h"
#include "framework/vouchers/quorvan_provider.h"

namespace {

// The design's fields are numbered by row, from Sira1 to Sira35, so this number and the design
// must change together.
constexpr int LinesPerPage = 35;

// Prints one voucher as a single report. The lines are read with the account names from the chart;
// the outer join keeps a line whose account is missing there, with an empty name.
void FisBasim(DataGlobal, int /*design*/, QString number, int year, int month) {
    TMuhXQuery master(std::nullopt), line(std::nullopt);
    const VoucherId voucher{year, month, number};
    master.Find(Sql(u"SELECT MASACIK1, KAYITYAPANKUL FROM TBLMUHMAS WHERE %1", Raw(voucher.MasterCondition())));
    if (!line.Find(Sql(u"SELECT F.*, P.HS_ADI FROM TBLMUHFIS F LEFT OUTER JOIN TBLMUPLAN P ON P.HESAP_KODU = F.HES_KOD "
                       "WHERE %1 ORDER BY SIRA",
                       Raw(voucher.LinesCondition()))))
        RaiseWarning(number + u" numaralı fiş bulunamadı."_s);

    TZelRaveProducer producer;
    producer.InternalResName = u"MuhasebeFisi"_s;
    producer.Title = master.TextOf(u"MASACIK1");
    TRavePages& pages = *producer.RaveReports()->Add()->ReportPages();
    // Declared outside the page loop, because the totals run on from page to page and aren't those
    // of one page.
    double debit = 0, credit = 0;
    while (!line.Eof()) {
        TRavePage& page = *pages.Add();
        page.Name = u"Fis"_s;
        const auto put = [&](const QString& name, const QString& value) { page.Params()->AddParam(name, value); };
        put(u"Baslik"_s, UpperTurkish(producer.Title));
        put(u"Firma"_s, Session().Sirk_Adi());
        put(u"FisNo"_s, number);
        put(u"Tarih"_s, DateToText(line.DateOf(u"TARIH")));
        put(u"Sayfa"_s, QString::number(pages.Count()));
        put(u"Duzenleyen"_s, master.TextOf(u"KAYITYAPANKUL"));
        // Advances the same query as the outer loop, so each page starts where the last one
        // stopped. With 40 lines, page 1 takes 35 and page 2 the other 5, with row numbers
        // starting at 1 again.
        for (int row = 1; row <= LinesPerPage && !line.Eof(); ++row, line.Next()) {
            const QString place = QString::number(row);
            const bool isDebit = line.TextOf(u"BA") == u"1";
            put(u"Sira"_s + place, line.TextOf(u"SIRA"));
            put(u"Hesap"_s + place, line.TextOf(u"HES_KOD"));
            put(u"HesapAdi"_s + place, line.TextOf(u"HS_ADI"));
            put(u"Aciklama"_s + place, line.TextOf(u"ACIKLAMA"));
            put((isDebit ? u"Borc"_s : u"Alacak"_s) + place, FormatFloatText(line.AmountOf(u"TUTAR"), 2));
            (isDebit ? debit : credit) += line.AmountOf(u"TUTAR");
        }
        // Decided after the rows are placed: if lines remain, the sums are labelled as carried
        // forward, otherwise as the total. Exactly 35 lines therefore give one page with the
        // total.
        put(u"ToplamAdi"_s, line.Eof() ? u"TOPLAM"_s : u"NAKLİ YEKÛN"_s);
        put(u"BorcToplam"_s, FormatFloatText(debit, 2));
        put(u"AlacakToplam"_s, FormatFloatText(credit, 2));
    }
    producer.RunReport();
}

// Constructed at program start, which offers the function under the library's name before a
// voucher is printed.
const struct DesignLibrary : OfferedLibrary {
    DesignLibrary() : OfferedLibrary(u"FisDzn.DLL"_s) {
        Export<void(DataGlobal, int, QString, int, int)>("FisBasim", FisBasim);
    }
} library;

}  // namespace
