// Entry controls that are bound to tables of the suite.

#include <gtest/gtest.h>

#include "framework/controls/db_dist_combo.h"
#include "framework/controls/dbn_edit.h"
#include "framework/data/xquery.h"
#include "framework/database/sample_company.h"
#include "platform/controls/form.h"
#include "tests/support/company_session.h"
#include "tests/support/printers.h"
#include "tests/support/user.h"

namespace {

// Opens TBLSICIL of the sample company on its first record and binds controls to it through one
// data source. The tests type into the controls and check the fields and the state of the query.
class QueryEntry : public testing::Test {
protected:
    QueryEntry() {
        sicil_.TableName = u"TBLSICIL"_s;
        sicil_.MasterFields()->Append({u"ISYERI"_s, u"SICILNO"_s});
        sicil_.SQL()->SetText(u"SELECT * FROM TBLSICIL"_s);
        sicil_.Open();
        sicil_.First();
        source_.SetDataSet(&sicil_);
        form_.SetLayout(TWinControl::TLayout::rows);
    }

    template <class Control>
    Control& AddBound(const QString& field) {
        auto* control = new Control(&form_);
        control->SetParent(&form_);
        control->SetDataSource(&source_);
        control->SetDataField(field);
        return *control;
    }

    // Members are destroyed in reverse order: the form with its controls goes first, then the
    // source, the query and last the company session that the query reads from.
    CompanySession<> company_{CreateSampleCompany};
    const std::unique_ptr<TXQuery> query_{TXQuery::CreateWithDSSupport(nullptr, true)};
    TXQuery& sicil_ = *query_;
    TDataSource source_;
    TForm form_;
};

}  // namespace

TEST_F(QueryEntry, DatesAreStoredAndAnEmptyOneStaysEmpty) {
    auto& left = AddBound<TDBNEdit>(u"CIKISTAR"_s);
    auto& birth = AddBound<TDBNEdit>(u"DOG_TARIH"_s);
    ASSERT_TRUE(sicil_.IsNull(sicil_.FieldByName(u"CIKISTAR")));
    EXPECT_TRUE(left.IsBlank()) << left.Text().toStdString();
    form_.Show();
    Settle();
    ASSERT_TRUE(left.Focused());
    Press("Tab");
    // Passing through an empty date without typing must not put the record into edit state.
    EXPECT_EQ(sicil_.State(), TDataSetState::Browse);
    ASSERT_TRUE(birth.Focused());
    // Only digits are typed, as the mask supplies the separators: 05031990 is 5 March 1990.
    Type(u"05031990"_s);
    Press("Tab");
    EXPECT_EQ(sicil_.State(), TDataSetState::Edit);
    EXPECT_EQ(sicil_.FieldByName(u"DOG_TARIH")->AsDateTime(), EncodeDate(1990, 3, 5));
    EXPECT_TRUE(left.IsBlank());
    left.SetFocus();
    Type(u"31122025"_s);
    Press("Tab");
    left.SetFocus();
    // A single space empties the whole date typed before, and the field is null at once, without
    // leaving the control.
    Press("Space");
    EXPECT_TRUE(sicil_.IsNull(sicil_.FieldByName(u"CIKISTAR")));
    EXPECT_TRUE(left.IsBlank()) << left.Text().toStdString();
}

TEST_F(QueryEntry, ComboBoxOffersTheValuesOfItsColumn) {
    auto& duty = AddBound<TDBDistCombo>(u"GOREVI"_s);
    duty.MaxDistincts = 20;
    duty.SetFilter(u"ISYERI='01'"_s);
    // Asks the database directly for the same list: values that are not null, within the filter,
    // each once and in order.
    const QString expected =
        company_.Database
            .Rows(u"SELECT GOREVI FROM TBLSICIL WHERE GOREVI IS NOT NULL AND ISYERI='01' GROUP BY GOREVI ORDER BY 1"_s)
            .join(u'\n');
    duty.SetDroppedDown(true);
    // Two empty lists would also be equal, so the expected one must have rows for the next check
    // to mean anything.
    EXPECT_FALSE(expected.isEmpty());
    EXPECT_EQ(duty.Items()->ToList().join(u'\n'), expected);
    // The table name comes from the argument, so SICIL appears here and not TBLSICIL. MaxDistincts
    // becomes Top 20, and the filter is added in brackets after the null check.
    EXPECT_EQ(duty.Statement(u"SICIL"_s, dtMsSQL),
              u"Select \r\nTop 20\r\nGOREVI From SICIL\r\nWhere (GOREVI IS NOT NULL)\r\nAND (ISYERI='01')\r\n"
              "Group By GOREVI\r\nOrder By GOREVI");
    // Oracle has no TOP clause, so the limit must not be written that way.
    EXPECT_FALSE(duty.Statement(u"SICIL"_s, dtOracle).contains(u"Top"));
    duty.SetDroppedDown(false);
    // Gives Tab a control to go to. Leaving the combo box is what stores the typed text.
    AddBound<TDBNEdit>(u"ADI"_s);
    form_.Show();
    Settle();
    duty.SetFocus();
    Type(u"BEKÇİ"_s);
    Press("Tab");
    EXPECT_EQ(sicil_.FieldByName(u"GOREVI")->AsString(), u"BEKÇİ");
    EXPECT_GE(duty.Items()->IndexOf(u"BEKÇİ"), 0);
    duty.SetFilter({});
    // The items were read under the old filter, so a change of filter has to drop them.
    EXPECT_EQ(duty.Items()->Count(), 0);
}
