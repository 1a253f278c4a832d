/*
 * Runs the identity report with a lookup that answers from a fixed map, and compares the verdict
 * on each of the employees 1001 to 1008. The cards are compared with the map's name, surname and
 * birth year, and a failed lookup must not stop the report.
 */
#include <QScopedValueRollback>

#include "module/common/identity_service.h"
#include "module/termination/frm_tckimlik_rap.h"
#include "module/termination/tests/leaving_desktop.h"

namespace {

class IdentityReport : public LeavingDesktop {
protected:
    // Reports the employees up to `last`, and returns each one's number and verdict.
    QStringList Verdicts(const char* last) {
        auto& form = Open<TFRM_TCKimlikRap>();
        Enter(*form.sicilno2, last);
        QStringList verdicts;
        // Rows that don't begin with company 01, such as headings, are dropped. Field 1 is the
        // number, and the verdict runs from field 9 to the end.
        for (const QString& row : RowsOf(RunReport(form)))
            if (row.startsWith(u"01|")) verdicts.append(row.section(u'|', 1, 1) + u' ' + row.section(u'|', 9));
        return verdicts;
    }
};

TEST_F(IdentityReport, ReportsDifferencesAndContinuesAfterFailure) {
    const std::map<qint64, IdentityRecord> registered = {
        {10000000146, {u" Ayşe "_s, u"Yılmaz"_s, 1986}}, {10000000214, {u"AHMET"_s, u"KAYA"_s, 1950}},
        {10000000382, {u"AHMET"_s, u"KAYA"_s, 1984}},    {10000000528, {u"IŞIL"_s, u"KILIÇ"_s, 1950}},
        {10000000696, {u"HÜSEYİN"_s, u"KAYA"_s, 1988}},  {10000000764, {u"NUR"_s, u"DAĞDELEN"_s, 1990}}};
    // The former service returns when the test ends. The lambda refers to the map, which is
    // declared first and so outlives it.
    const QScopedValueRollback service(IdentityRecordService,
                                       decltype(IdentityRecordService)([&](const QString&, qint64 number) {
                                           if (!registered.contains(number)) throw Exception(u"Zaman aşımı"_s);
                                           return std::optional(registered.at(number));
                                       }));
    EXPECT_THAT(Verdicts("1008"),
                ElementsAre(u"1001 Kimlik bilgileri doğru", u"1002 Adı, soyadı ve doğum yılı farklı",
                            u"1003 Adı ve soyadı farklı", u"1004 TC kimlik no girilmemiş", u"1005 Zaman aşımı",
                            u"1006 Adı farklı", u"1007 Soyadı farklı", u"1008 Doğum yılı farklı"));
}

}  // namespace
