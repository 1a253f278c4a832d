/*
 * Tests text reports through to the printer: a small report of two framed forms is run in draft,
 * spooled and decoded again. A second test covers the helpers that fill report master fields and
 * trim blanks.
 */
#include <gmock/gmock.h>

#include "framework/controls/zel_bit_button.h"
#include "framework/data/xquery.h"
#include "framework/database/sample_company.h"
#include "module/payslips/report_texts.h"
#include "module/payslips/sir_rapor_sorgu_form.h"
#include "module/payslips/text_report_thread.h"
#include "platform/controls/standard.h"
#include "platform/runtime/code_page.h"
#include "tests/support/payroll_desktop.h"
#include "tests/support/report_user.h"
#include "tests/support/spooled_jobs.h"

namespace {

class TEnvelopes : public TTextReportThread {
    using TTextReportThread::TTextReportThread;

    void BuildReport() override {
        UseFrames();
        for (const QString& name : {u"ÇAĞ"_s, u"Işı"_s}) {
            // In the printer's code page 857, the codes of these letters are the corners and lines
            // of a frame. The empty entry must survive as a blank line.
            WriteLines({u"ÚÄÄÄ¿"_s, u'³' + name + u'³', {}, u"ÀÄÄÄÙ"_s});
            BreakPage();
        }
    }
};

class TextReport : public testing::Test, protected PayrollDesktop {
protected:
    TextReport() : PayrollDesktop(CreateSampleCompany) {}
};

TEST_F(TextReport, PrintsEachFormOnAPageOfItsOwnWithFramesAndTurkishLetters) {
    SpooledJobs paper;
    auto& form = Open<TSirRaporSorguForm>(183);
    form.RaporBtn1->OnClick = [&](TObject*) { form.RunReport<TEnvelopes>(); };
    form.BaslikYaz->SetChecked(false);
    form.TaslakCB->SetChecked(true);
    TRaporForm& report = RunReport(form);
    KeepPicture(report, "text_report");
    EXPECT_EQ(report.RaporBook->PageCount(), 2);
    report.mnYaz->Click();
    // The printer's control sequences are removed first, so that only text, line ends and the form
    // feed after each form are compared.
    EXPECT_EQ(
        Decode(paper.Jobs.at(0).content, CodePage::Dos857).remove(u"\022"_s).remove(u"\033H"_s).remove(u"\033CB"_s),
        u"┌───┐\r\n│ÇAĞ│\r\n\r\n└───┘\r\n\f┌───┐\r\n│Işı│\r\n\r\n└───┘\r\n\f"_s);
}

TEST_F(TextReport, QueryReadsCurrentCompanyAndGivenMonth) {
    Open<TSirRaporSorguForm>(183);
    TXQuery month(nullptr);
    SetReportMasterFields(month, u"GLOB"_s, 2024, 7, true);
    EXPECT_EQ(month.FieldByName(u"ISYERI")->AsString(), u"01"_s);
    EXPECT_EQ(month.FieldByName(u"AY")->AsInteger(), 7);
    // Of the five leading blanks in the two texts, one is left after joining, and the trailing
    // blank stays.
    EXPECT_EQ(TrimLeadingBlanks(u"   "_s) + TrimLeadingBlanks(u"  ab "_s), u" ab "_s);
}

}  // namespace
