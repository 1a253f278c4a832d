/*
 * Fills the controls of a form from JSON, as a link or a data import does, and checks what arrives
 * and what is refused. The fixture opens a form on the SICIL record 01/1001 with edits bound to
 * that record and some unbound controls. Values() turns short lines into JSON, which goes to
 * FillFromLink or SetControlValues. The outcome is then read from the control, from the query or,
 * through ErrorOf, from the exception text. The last test uses the plain form fixture and covers a
 * user session that has ended.
 */
#include "framework/controls/dbn_edit.h"
#include "framework/controls/key_edit.h"
#include "framework/controls/rehber_btn.h"
#include "framework/data/xquery.h"
#include "framework/forms/data_import.h"
#include "framework/forms/tests/base_form_fixture.h"
#include "framework/forms/user_session.h"
#include "platform/data/data_source.h"

namespace {

// Builds the JSON for lines such as "Name=Value" or "Name.Property=Value".
QString Values(const QStringList& lines) {
    QStringList controls;
    for (const QString& line : lines) {
        // The name ends at the first "=", and the rest is the value even if it holds another one:
        // "rehber.LURestriction=1=1" gives the name rehber, the property LURestriction and the
        // value "1=1". Without a dot the property is empty. Values are put into the JSON
        // unescaped, so a line must not contain quotes or backslashes.
        const QString target = line.section(u'=', 0, 0);
        controls.append(uR"({"Name":"%1","PropName":"%2","Value":"%3"})"_s.arg(
            target.section(u'.', 0, 0), target.section(u'.', 1), line.section(u'=', 1)));
    }
    return uR"({"Controls":[%1]})"_s.arg(controls.join(u','));
}

class ControlValues : public BaseForm {
protected:
    ControlValues() {
        form_ = Open([this](TBasisZelForm& form) {
            query_ = TXQuery::CreateWithDSSupport(&form, true);
            query_->TableName = u"SICIL"_s;
            query_->MasterFields()->Append({u"ISYERI"_s, u"SICILNO"_s});
            query_->SQL()->SetText(u"SELECT * FROM SICIL"_s);
            query_->Open();
            query_->FindKey({u"01"_s, u"1001"_s});
            auto* const source = new TDataSource(&form);
            source->SetDataSet(query_);
            // Uses the control's name as the field name too, so a bound edit has to be named after
            // a column of SICIL.
            const auto bind = [&](TDBNEdit* edit) {
                edit->SetDataSource(source);
                edit->SetDataField(edit->Name());
                return edit;
            };
            first_ = Add<TEdit>(form, u"ilk"_s);
            key_ = static_cast<TKeyEdit*>(bind(Add<TKeyEdit>(form, u"SICILNO"_s)));
            bind(Add<TDBNEdit>(form, u"CIKISTAR"_s));
            bind(Add<TDBNEdit>(form, u"ADI"_s))->SetReadOnly(true);
            box_ = Add<TCheckBox>(form, u"chk1"_s);
            list_ = Add<TCheckListBox>(form, u"liste"_s);
            list_->Items()->Append({u"A"_s, u"B"_s, u"C"_s});
            combo_ = Add<TComboBox>(form, u"tur"_s);
            combo_->Items()->Append({u"x"_s, u"y"_s});
            lookup_ = Add<TRehberBtn>(form, u"rehber"_s);
            last_ = Add<TEdit>(form, u"son"_s);
        });
    }
    // A test can leave the record in edit state with changed fields. Cancel drops those changes
    // instead of leaving them pending.
    ~ControlValues() override { query_->Cancel(); }
    // Sends a single line and returns the message of the import exception, or an empty string if
    // none came. An exception of another type passes through and fails the test.
    QString ErrorOf(const QString& line) {
        try {
            form_->SetControlValues(Values({line}), false);
        } catch (const EDataImportException& error) {
            return error.Message();
        }
        return {};
    }

    TTestForm* form_;
    TXQuery* query_;
    TEdit *first_, *last_;
    TKeyEdit* key_;
    TCheckBox* box_;
    TCheckListBox* list_;
    TComboBox* combo_;
    TRehberBtn* lookup_;
};

TEST_F(ControlValues, AreConvertedToTheTypeOfEachControl) {
    int changes = 0;
    combo_->OnChange = [&](TObject*) { ++changes; };
    box_->SetChecked(true);
    // 45366 is a day count from 30 December 1899 and gives 15 March 2024. The box was ticked and
    // -1 unticks it, "a,C" ticks items 0 and 2 whatever their case, and "yok" names no control and
    // is passed over.
    form_->FillFromLink(Values({u"SICILNO=1002"_s, u"yok=1"_s, u"CIKISTAR=45366"_s, u"chk1=-1"_s, u"liste=a,C"_s,
                                u"tur.ItemIndex=1"_s, u"ilk= "_s, u"son=1"_s}));
    // The new key stays in the edit as typed text. The record keeps 1001, so filling the key does
    // not rename the employee's record.
    EXPECT_EQ(key_->TypedKey(), u"1002"_s);
    EXPECT_EQ(query_->FieldByName(u"SICILNO")->AsString(), u"1001"_s);
    EXPECT_EQ(query_->FieldByName(u"CIKISTAR")->AsDateTime(), EncodeDate(2024, 3, 15));
    EXPECT_FALSE(box_->Checked());
    EXPECT_TRUE(list_->Checked(0) && !list_->Checked(1) && list_->Checked(2));
    EXPECT_EQ(combo_->Text(), u"y"_s);
    EXPECT_EQ(changes, 1);
    // The single blank sent to "ilk" puts the focus there, and the value for "son", which comes
    // after it, is not filled in.
    EXPECT_EQ(form_->ActiveControl(), first_);
    EXPECT_EQ(last_->Text(), QString());
    EXPECT_TRUE(form_->isOnAfterLinkExecute);
}

TEST_F(ControlValues, CannotSetWhatTheUserCouldNotEnter) {
    last_->SetEnabled(false);
    form_->SetControlValues(Values({u"ADI=X"_s, u"son=X"_s, u"rehber.LURestriction=1=1"_s}), false);
    // ADI is read-only, so its value must not even put the query into edit state. The disabled
    // edit and the lookup's restriction stay empty as well, and no exception is raised for the
    // three of them.
    EXPECT_EQ(query_->State(), TDataSetState::Browse);
    EXPECT_EQ(last_->Text() + lookup_->LURestriction, QString());
    EXPECT_TRUE(ErrorOf(u"ADI.ReadOnly=0"_s).isEmpty());
    // A property that may not be set and a text that is no date both raise an error that ends with
    // the control's name. The start of the message is left unchecked in these two cases.
    EXPECT_TRUE(ErrorOf(u"CIKISTAR.QTables=SICIL"_s).endsWith(u" Controlname = CIKISTAR"));
    EXPECT_TRUE(ErrorOf(u"CIKISTAR=yarın"_s).endsWith(u" Controlname = CIKISTAR"));
    EXPECT_EQ(ErrorOf(u"chk1=X"_s), u"Ekran Tarafında Hata Alındı (SetControlValues) Controlname = chk1"_s);
}

TEST_F(ControlValues, AValueThatTheFormRefusesStopsAnImport) {
    // The handler takes the focus back whenever the edit is left, which is how a form refuses a
    // value. With the import flag set this becomes an error, the text is taken back, and the
    // handler must still be attached afterwards.
    last_->OnExit = [this](TObject*) { last_->SetFocus(); };
    form_->SetImportDataFlag(true);
    EXPECT_EQ(ErrorOf(u"son=X"_s), u"Ekran Tarafında Hata Alındı  (CheckActiveControl) Controlname = son"_s);
    form_->SetImportDataFlag(false);
    EXPECT_EQ(last_->Text(), QString());
    EXPECT_TRUE(last_->OnExit);
}

TEST_F(BaseForm, FormClosesItselfWhenTheUserSessionHasEnded) {
    company_->OnayliVer().SetMajor(9);
    // This hook is global, so it is set before the form opens and cleared again at the end.
    // Otherwise forms in later tests would also find their session ended.
    SsoCheckUserSession = [](const QString&, const QString&, int, int) { return false; };
    user_.Box(mrOk);
    Open();
    Settle();
    SsoCheckUserSession = nullptr;
    EXPECT_TRUE(module_->OpenFormList().empty());
}

}  // namespace
