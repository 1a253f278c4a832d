/*
 * Drives the selection form with restrictions, brackets, sorting and tags, and judges the SQL it
 * builds mainly by the people it finds. Statement lets the form add its WHERE and ORDER BY clauses
 * to a query text; Names runs that text and joins the names found. The expected names depend on
 * the NULLs and letter cases in the fixture's four rows, and their order on the lines set with
 * SortBy.
 */
#include "framework/data/filter_text.h"
#include "framework/forms/zel_grid_box.h"
#include "framework/reports/navigator_columns.h"
#include "framework/reports/selection_sql.h"
#include "framework/reports/tests/people_selection.h"
#include "platform/grids/cx_grid.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class PreQuery : public PeopleSelection {
protected:
    QString Statement(const QString& select = PeopleSelect) {
        TXQuery query(nullptr);
        query.SQL()->SetText(select);
        form_->SetWhereClause_NoSheet(query);
        form_->SetOrderByClause_NoSheet(query);
        return query.SQL()->Text();
    }
    QString Names(const QString& select = PeopleSelect) {
        QStringList names;
        for (const TXQuery& row : Rows(Statement(select))) names.append(row.FieldByName(u"ADI")->AsString());
        return names.join(u' ');
    }
    // Space acts on the focused control, so the list needs the focus before the key can open the
    // line for editing.
    void EditRestriction(int row) {
        form_->KisitLB->SetItemIndex(row);
        form_->KisitLB->SetFocus();
        Press("Space");
    }
};

TEST_F(PreQuery, EachOperatorFindsItsRowsAlsoWhenStoredAgain) {
    // A true at the end negates the condition. SANDAL, whose Gün is NULL, is found by "less than
    // 10" and "not equal to 10", but not by the negated "greater than 10". The dot in "10.000"
    // groups thousands, while in "200.5" and "0.125" it is a decimal point: read as 125, the
    // latter would miss Ali with a wage of 100. Işık has neither wage nor entry date.
    const std::pair<Restriction, QString> cases[] = {
        {{Name, IsEqual, {u"O'Neil"_s}}, u"O'Neil"_s},
        {{Name, IsEqual, {u"x' OR '1'='1"_s}}, {}},
        {{Name, IsBetween, {u"O'Neil"_s, u"SANDAL And Z"_s}}, u"O'Neil SANDAL"_s},
        {{Name, IsBetween, {u"SANDAL"_s, u"Z"_s}}, u"SANDAL"_s},
        {{Name, IsLike, {u"ı%"_s}}, u"Işık"_s},
        {{Days, IsLess, {u"10"_s}}, u"SANDAL Işık"_s},
        {{Days, IsAtMost, {u"10"_s}}, u"O'Neil SANDAL Işık"_s},
        {{Days, IsAtLeast, {u"10"_s}}, u"Ali O'Neil"_s},
        {{Days, IsGreater, {u"10"_s}, true}, u"O'Neil Işık"_s},
        {{Days, IsEqual, {u"10"_s}, true}, u"Ali SANDAL Işık"_s},
        {{Days, IsNotEqual, {u"10"_s}}, u"Ali SANDAL Işık"_s},
        {{Days, IsNotEqual, {u"10"_s}, true}, u"O'Neil"_s},
        {{Wage, IsBetween, {u"-1,5"_s, u"200,5"_s}}, u"Ali O'Neil SANDAL"_s},
        {{Wage, IsBetween, {u"100"_s, u"10.000"_s}}, u"Ali O'Neil"_s},
        {{Wage, IsBetween, {u"200.5"_s, u"1.000.000,25"_s}}, u"O'Neil"_s},
        {{Wage, IsGreater, {u"0.125"_s}}, u"Ali O'Neil SANDAL"_s},
        {{Days, IsBetween, {u"10"_s, u"1.000"_s}}, u"Ali O'Neil"_s},
        {{Wage, IsEqualOrEmpty}, u"Işık"_s},
        {{Entry, IsEqualOrEmpty}, u"Işık"_s},
        {{Entry, IsBetween, {u"01.03.2021"_s, u"31.12.2022"_s}}, u"O'Neil SANDAL"_s},
    };
    SortBy(*form_, {{u"Sicil"_s}});
    for (const auto& [restriction, names] : cases) {
        Restrict(*form_, restriction);
        EXPECT_EQ(Names(), names) << Statement().toStdString();
        // Opening the line and storing it unchanged must keep its meaning, also for values with a
        // quote or a thousands dot.
        EditRestriction(0);
        ClickOn(*form_->ButtonTamam);
        EXPECT_EQ(Names(), names) << "stored again: " << Statement().toStdString();
        ClickOn(*form_->ExcBtn1);
    }
}

TEST_F(PreQuery, InvalidNumberOrDateIsRefused) {
    // Gün is a whole number, so "1,5" is refused; "1.00,5" has a group of only two digits. The
    // last two have no value at all.
    for (const Restriction& wrong :
         {Restriction{Days, IsEqual, {u"1 OR 1=1"_s}}, Restriction{Days, IsEqual, {u"1,5"_s}},
          Restriction{Wage, IsEqual, {u"1 OR 1=1"_s}}, Restriction{Wage, IsEqual, {u"1.00,5"_s}},
          Restriction{Entry, IsEqual}, Restriction{Name, IsOneOf}}) {
        user_.Box(mrOk);
        Restrict(*form_, wrong);
        EXPECT_EQ(form_->GetSelectInfo(0), TOnSorguForm::NoField);
        EXPECT_TRUE(form_->KisitPanel->ContainsControl(form_->ActiveControl()));
        // A line without a valid value holds the user on the restriction page: the change of page
        // has no effect, and Esc ends the entry without closing the form.
        form_->OnSorguPCont->SetActivePage(form_->PrintTabSheet);
        EXPECT_EQ(form_->OnSorguPCont->ActivePage(), form_->KisitTabSheet);
        Press("Esc");
        ASSERT_TRUE(form_->Visible());
        EXPECT_FALSE(form_->RaporBtn1->Enabled()) << "the line has no value";
        Press("Del");
        EXPECT_TRUE(form_->RaporBtn1->Enabled());
    }
}

TEST_F(PreQuery, BracketsGroupConditionsAndMustBeClosed) {
    Restrict(*form_, {Name, IsEqual, {u"Ali"_s}});
    form_->mnOrParAc->Click();
    Settle();
    EXPECT_FALSE(form_->tbParBitir->Enabled());
    Restrict(*form_, {Days, IsLess, {u"10"_s}});
    EXPECT_FALSE(form_->RaporBtn1->Enabled());
    ClickOn(*form_->tbParBitir);
    Restrict(*form_, {Name, IsLike, {u"S%"_s}});
    EXPECT_TRUE(form_->RaporBtn1->Enabled());
    EXPECT_THAT(Statement().remove(u"TBLSICIL."_s).simplified().toStdString(),
                testing::EndsWith(
                    "WHERE (ADI = 'Ali') Or ( (EKKIDEMGUNSAY < 10 OR EKKIDEMGUNSAY IS NULL ) ) And (ADI LIKE 'S%')"));
    // And binds tighter than Or, so the last condition limits only the bracket: SANDAL has NULL
    // days and an S, while Işık with 5 days lacks the S.
    EXPECT_EQ(Names(), u"Ali SANDAL"_s);
    KeepPicture(*form_, "pre_query_restrictions");
    // The form's conditions must be bracketed as a whole when the select has its own WHERE.
    // Otherwise the Or would let in SANDAL, who is in group B.
    EXPECT_EQ(Names(PeopleSelect + u" WHERE GRUP = 'A'"_s), u"Ali"_s);

    form_->KisitLB->SetItemIndex(0);
    ClickOn(*form_->ExcBtn1);
    EXPECT_EQ(Names(), u"SANDAL"_s) << "a bracket that has come to be the first";
    form_->KisitLB->SetItemIndex(1);
    ClickOn(*form_->ExcBtn1);
    EXPECT_FALSE(form_->RaporBtn1->Enabled()) << "an empty bracket";
}

TEST_F(PreQuery, ListOfThousandValuesIsNotCutInTemplate) {
    QStringList values;
    // Each of these values contains a comma, so the list cannot be taken apart at commas alone.
    // The only value that matches an employee is added last, where a shortened list would lose it.
    for (int i = 0; i < 999; ++i) values.append(u"'Kimse, %1'"_s.arg(i));
    Restrict(*form_, {Name});
    form_->SetSelectTypeInfo(0, IsOneOf);
    form_->SetSelectInfoDetail(0, MarkParenLines(values.join(u',') + u",'O''Neil'"_s));
    EditRestriction(0);
    ClickOn(*form_->ButtonTamam);
    // The 999 numbered values take 11878 bytes, the commas between them 998, and the last value
    // with its comma 10. That makes 12886, so the size shows that nothing was cut.
    EXPECT_EQ(form_->GetData(9).ToBytes().size(), 12894);

    // The state must be copied before it is cleared, and written back before the form fills its
    // lists from it. Key 1 is not copied; it ends in the report id given to the form.
    std::map<int, Variant> saved;
    for (int key = 2; key <= 11; ++key) saved[key] = form_->GetData(key);
    form_->ClearQueryState();
    for (const auto& [key, value] : saved) form_->SetData(key, value);
    form_->ShowQueryState();
    EXPECT_THAT(form_->KisitLB->Items()->ToList(), ElementsAre(Name));
    EXPECT_EQ(Names(), u"O'Neil"_s);
    EXPECT_EQ(form_->GetData(1).ToText(), u"3.0_A7F8"_s);
}

TEST_F(PreQuery, ChosenListValuesStayTicked) {
    const std::pair<QString, QString> lists[] = {
        {Name, u"Ali Işık O'Neil SANDAL"_s}, {Wage, u"Ali O'Neil SANDAL"_s}, {Entry, u"Ali O'Neil SANDAL"_s}};
    SortBy(*form_, {{Name}});
    for (const auto& [field, names] : lists) {
        Restrict(*form_, {field, IsEqualOrEmpty});
        for (const bool ticks : {true, false}) {
            EditRestriction(0);
            // Only the first pass moves to the last operator and ticks every value. The second
            // opens the same line and confirms it untouched, so equal names show that the ticks
            // were stored. Işık is missing for wage and entry date, where the column is NULL.
            if (ticks) Press("End");
            user_.Form([&](TForm& form) {
                auto& box = dynamic_cast<TfrmZelGridBox&>(form);
                // Sorting in the grid must leave the records in the order the database gave, also
                // for Turkish letters such as ı.
                box.Grd->View()->Column(1)->SetSortOrder(TcxGridColumn::soAscending);
                EXPECT_TRUE(std::ranges::is_sorted(box.Grd->View()->Rows().Records())) << "as the database does";
                if (ticks) ClickOn(*box.btnTumunuSec);
                ClickOn(*box.btnTamam);
            });
            Press("F2");
            ClickOn(*form_->ButtonTamam);
            EXPECT_EQ(Names(), names) << Statement().toStdString();
        }
        ClickOn(*form_->ExcBtn1);
    }
}

TEST_F(PreQuery, UsersSortingFollowsSortingOfStatement) {
    SortBy(*form_, {{u"Etiket"_s}, {Group, false, true}, {Name}});
    form_->OrderSahaLB->SetItemIndex(0);
    ClickOn(*form_->IncBtn2);
    EXPECT_EQ(form_->OrderLB->Items()->Count(), 3);
    for (TTabSheet* page : {form_->tsOlcek, form_->PrintTabSheet, form_->SiralamaTabSheet}) {
        form_->OnSorguPCont->SetActivePage(page);
        KeepPicture(*form_, qPrintable(u"pre_query_"_s + page->Name()));
    }
    EXPECT_EQ(Names(), u"Işık SANDAL Ali O'Neil"_s);
    // A sorting in the statement itself ranks first: groups now rise, and only within them do the
    // user's lines decide.
    EXPECT_EQ(Names(PeopleSelect + u" ORDER BY GRUP"_s), u"Ali O'Neil Işık SANDAL"_s);
    EXPECT_THAT(Statement(PeopleSelect + u" ORDER BY SOYADI"_s).toStdString(), HasSubstr("TBLSICIL.ADI"));
    // The value contains the words ORDER BY, which must not be taken for the start of the clause.
    Restrict(*form_, {Name, IsNotEqual, {u"A ORDER BY B"_s}});
    EXPECT_EQ(Names(), u"Işık SANDAL Ali O'Neil"_s);
}

TEST_F(PreQuery, TagFindsRecordsByAllKeyColumns) {
    Change(
        u"INSERT INTO HASHTAGTABLEVIEW_MAPPING (VIEWNAME, COLUMN1, COLUMN2) VALUES ('TBLSICIL', 'ISYERI', 'SICILNO')"_s);
    Change(u"INSERT INTO TBLHASHTAGMAS (TAGID, TAG) VALUES (1, 'usta')"_s);
    // The tagged data joins the key columns named in the mapping: company 01 and number 1002
    // become 01#$$#1002.
    for (const int person : {1002, 1004}) {
        Change(Sql(u"INSERT INTO TBLHASHTAGTRA (INCKEYNO, TAGID, TAGGEDDATA, TAGTYPE) VALUES (%1, 1, %2, 'D')", person,
                   u"01#$$#"_s + QString::number(person)));
        Change(Sql(u"INSERT INTO TBLHASHTAGTRATABLEVIEW (TAGTRAID, VIEWNAME) VALUES (%1, 'TBLSICIL')", person));
    }
    SortBy(*form_, {{u"Sicil"_s}});
    Restrict(*form_, {u"Etiket"_s, IsEqual, {u"usta"_s}});
    EXPECT_EQ(Names(), u"O'Neil Işık"_s);
    form_->SetSelectInfoNot(0, false);
    EXPECT_EQ(Names(), u"Ali SANDAL"_s);

    Change(u"DELETE FROM HASHTAGTABLEVIEW_MAPPING"_s);
    EXPECT_EQ(Names(), QString()) << "nobody can have been tagged, and nobody is meant";
    form_->SetSelectInfoNot(0, true);
    EXPECT_EQ(Names(), QString());
}

TEST_F(PreQuery, ColumnsOfMatchTableWithCaptionCanBeRestricted) {
    struct TMatchedForm : TPeopleForm {
        using TPeopleForm::TPeopleForm;
        QString MatchTableName() const override { return u"EKALAN"_s; }
        QString MatchTableKeyFields() const override { return u"FIRMA;NUMARA"_s; }
    };
    Change(u"CREATE TABLE EKALAN (FIRMA varchar(8), NUMARA varchar(8), BEDEN int, ADSIZ int)"_s);
    Change(u"INSERT INTO EKALAN VALUES ('01', '1002', 52, 0), ('01', '1003', 38, 0), ('01', '1004', 44, 0)"_s);
    // Only BEDEN gets offered: its caption is found although the name is in lower case here,
    // NUMARA is a key field, and the caption of ADSIZ belongs to another table.
    Change(u"INSERT INTO URTYENIALAN VALUES (1, 'beden', 'Beden'), (1, 'NUMARA', 'Numara'), (2, 'ADSIZ', 'Başka')"_s);
    Change(u"INSERT INTO URTYENIALANTABLO VALUES (1, 'beden', 'EKALAN'), (1, 'NUMARA', 'EKALAN'), (2, 'ADSIZ', 'X')"_s);
    form_ = TOnSorguForm::FormOlustur<TMatchedForm>({.module = 301, .program = 140});
    Settle();
    EXPECT_THAT(form_->SahaLB->Items()->ToList().mid(6), ElementsAre(Entry, u"Beden"_s, u"Etiket"_s));
    EXPECT_EQ(form_->GetFieldTableMatchTableKeyFields(1), u"NUMARA");

    const QString joined = PeopleSelect + u" JOIN EKALAN ON FIRMA = ISYERI AND NUMARA = SICILNO"_s;
    SortBy(*form_, {{u"Etiket"_s}, {Name}});
    EXPECT_EQ(form_->GetBreakInfo(0), form_->TagFieldIndex());
    Restrict(*form_, {u"Beden"_s, IsGreater, {u"40"_s}});
    EXPECT_EQ(Names(joined), u"Işık O'Neil"_s);

    EditRestriction(0);
    Press("End");
    user_.Form([](TForm& form) {
        auto& box = dynamic_cast<TfrmZelGridBox&>(form);
        ClickOn(*box.btnTumunuSec);
        ClickOn(*box.btnTamam);
    });
    Press("F2");
    ClickOn(*form_->ButtonTamam);
    EXPECT_EQ(Names(joined), u"Işık O'Neil SANDAL"_s);
}

TEST_F(PreQuery, NavigatorFindsColumnsSpeltWithoutTurkishLetters) {
    // "Adi" must find the caption Adı. A second value replaces the field name, in capitals, and
    // the column is then typed as a string; a third replaces the caption.
    const std::vector<SheetColumn> columns = {{u"Adi"_s}, {Wage, {}, u"Tutar"_s}, {u"Ucret"_s, u"x"_s}};
    EXPECT_EQ(GetSheetNavigatorColumns(*form_, columns, true).dump(),
              R"([{"Caption":"Adi","Index":0,"FieldType":"System.String","FieldName":"TBLSICIL.ADI"},)"
              R"({"Caption":"Tutar","Index":1,"FieldType":"System.Double","FieldName":"TBLSICIL.KUL_NUMERIC_1"},)"
              R"({"Caption":"Ucret","Index":2,"FieldType":"System.String","FieldName":"X"}])");
    EXPECT_EQ(GetSheetNavigatorColumns(*form_, {{Days}}, false).dump(), R"([{"name":"Gün","type":"Integer"}])");
}

}  // namespace
