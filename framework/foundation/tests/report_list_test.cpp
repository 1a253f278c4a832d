#include "framework/foundation/report_list.h"

#include <gtest/gtest.h>

#include "tests/support/company_session.h"
#include "tests/support/printers.h"

TEST(ReportList, BrokenXmlLeavesListUnchanged) {
    const CompanySession<> company;
    company->PrepareReportList();
    auto& list = dynamic_cast<TReportList&>(*company->ReportList());
    const QString xml =
        uR"(<RaporListesi><Raporlar><Rapor Tip="2" Modul="301" Grup="A&amp;B" Baslik="Ücret" DosyaAdi="ü.vts"/></Raporlar></RaporListesi>)"_s;
    list.SetXMLData(xml);
    EXPECT_THROW(list.SetXMLData(u"<RaporListesi><Raporlar>"_s), Exception);
    ASSERT_EQ(list.Items.size(), 1u);
    EXPECT_EQ(list.Items[0].Grup, u"A&B"_s);
    EXPECT_EQ(list.XMLData(), xml);
}
