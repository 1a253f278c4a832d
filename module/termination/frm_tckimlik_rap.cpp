/*
 * Compares employees' cards with the identity records registered under their numbers and reports a
 * coloured verdict for each. The form turns its quick filters into restrictions, and the report
 * thread opens the selected cards. Each row goes through CheckIdentity, which asks the identity
 * service if there is a usable number, and becomes a line made of card, record and verdict.
 */
#include "module/termination/frm_tckimlik_rap.h"

#include "framework/controls/control_text.h"
#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/xquery.h"
#include "framework/foundation/messages.h"
#include "framework/reports/list_report_thread.h"
#include "framework/reports/rapor_form.h"
#include "module/common/identity_service.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_session.h"
#include "platform/controls/standard.h"

#include "module/common/payroll_text.h"
#include "module/termination/frm_tckimlik_rap.form.inc"

namespace {

const ProgramForm<TFRM_TCKimlikRap> registration;

const QString CardsSql =
    u"select ISYERI, SICILNO, ADI, SOYADI, MERNISNO, GRUP, KOD1, KOD2, KOD3, KOD4, KOD5, DETAY_KOD, GIRISTAR, "
    "CIKISTAR, DOG_TARIH from SICIL"_s;
// Positions of the columns in CardsSql, counted from 0: GRUP is 5, GIRISTAR 12 and CIKISTAR 13. A
// change to the column list has to be followed here.
enum { CompanyField, NumberField, GroupField = 5, EntryField = 12, ExitField };
// Numbers of texts for PayrollText. From AllDifferText on they are consecutive, up to 1583 for
// NumberMissingText, so a name inserted between them would shift the rest.
enum {
    MatchesText = 376,
    AllDifferText = 1578,
    NamesDifferText,
    NameDiffersText,
    SurnameDiffersText,
    BirthYearDiffersText,
    NumberMissingText
};

QString ToComparableName(const QString& name) { return UpperTurkish(name.trimmed()); }

// Red is the default, so a verdict built from a text alone is red: a number that isn't registered,
// or a check that failed.
struct Verdict {
    QString text;
    TColor color = clRed;
    std::optional<IdentityRecord> record;
};

// Expects the card's names in the form that ToComparableName gives. CheckIdentity has converted
// them, so only the record's names are converted here.
Verdict CompareWithRecord(const IdentityQuestion& card, const IdentityRecord& record) {
    const bool name = ToComparableName(record.Adi) == card.name;
    const bool surname = ToComparableName(record.SoyAdi) == card.surname;
    const bool year = record.DogumYili == card.birth.year;
    // The names come before the year. If both differ, the year decides between NamesDifferText and
    // AllDifferText; if one differs, the verdict names only that one, whatever the year is.
    const int text = !name && !surname ? (year ? NamesDifferText : AllDifferText)
                     : !name           ? NameDiffersText
                     : !surname        ? SurnameDiffersText
                     : !year           ? BirthYearDiffersText
                                       : MatchesText;
    return {PayrollText(text), text == MatchesText ? clGreen : clOlive, record};
}

Verdict Ask(const IdentityQuestion& card) {
    const std::optional<IdentityRecord> record = IdentityRecordService(Session().CustomerId(), card.number);
    return record ? CompareWithRecord(card, *record) : Verdict{u"Nüfus kayıtlarında bu kimlik numarası yok."_s};
}

Verdict CheckIdentity(const TDataSet& card, const DateParts& birth) {
    const QString number = Text(card, u"MERNISNO").trimmed();
    if (number.isEmpty()) return {PayrollText(NumberMissingText), clTeal};
    // An exception, from the conversion of the number or from the service, becomes the verdict of
    // this card, and the report goes on with the next one.
    try {
        return Ask({.number = TextToIntStrict(number),
                    .name = ToComparableName(Text(card, u"ADI")),
                    .surname = ToComparableName(Text(card, u"SOYADI")),
                    .birth = birth});
    } catch (const Exception& error) {
        return {error.Message()};
    }
}

class TTCKimlikThread : public TListReportThread {
    using TListReportThread::TListReportThread;

    void BuildReport() override {
        TXQuery STQuery(nullptr);
        OpenSelected(STQuery, CardsSql);
        std::vector<ReportColumn> columns;
        // Ten captions for the ten values of WriteIdentityRow, in the same order: company, number,
        // two names, birth year and identity number from the card, then two names and year from
        // the record, and the verdict.
        for (const int text : {579, 1147, 581, 582, 317, 1477, 1574, 1575, 1576, 1577})
            columns.push_back({PayrollText(text)});
        WriteHeader(columns);
        ForEachRow(STQuery, [&] { WriteIdentityRow(STQuery); });
    }

    void WriteIdentityRow(const TXQuery& card) {
        const TDateTime born = card.FieldByName(u"DOG_TARIH")->AsDateTime();
        const DateParts birth = born > 0 ? DecodeDate(born) : DateParts();
        const Verdict verdict = CheckIdentity(card, birth);
        // Without a record an empty one stands in, so the line keeps its ten values and the
        // verdict stays in the last column.
        const IdentityRecord record = verdict.record.value_or(IdentityRecord());
        const auto year = [](int value) { return value > 0 ? QString::number(value) : QString(); };
        Values values = ValuesOf(card, {u"ISYERI", u"SICILNO", u"ADI", u"SOYADI"});
        values.insert(values.end(), {year(birth.year), Text(card, u"MERNISNO"), record.Adi, record.SoyAdi,
                                     year(record.DogumYili), verdict.text});
        WriteRow(values);
        // Colour and column are copied into the lambda because the locals may be gone when it
        // runs, while SatirNo is read only then. The verdict is the last value, so the size of the
        // list, 10, is its column.
        RunLater([this, color = verdict.color, column = int(values.size())] {
            if (!RapFrm->Kumule) RapFrm->RenkAyari(SatirNo - 1, column, SatirNo - 1, column, color);
        });
    }
};

}  // namespace

void TFRM_TCKimlikRap::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk::FormCreate(Sender);
    // The fifteen captions follow the order of the columns in CardsSql.
    NameFields({579, 580, 581, 582, 1477, 584, 585, 586, 587, 588, 589, 590, 593, 594, 317},
               CardsSql + u" where isyeri is null"_s);
    GirisTarIndex = EntryField;
    CikisTarIndex = ExitField;
    GirCikKisitAt = false;
    for (TControl* unused :
         std::initializer_list<TControl*>{sirkum, heskod, heskod_rehber, NEGorev, GorevR, Siralama}) {
        if (TControl* label = FindLabelOf(*unused)) label->SetVisible(false);
        unused->SetVisible(false);
    }
}

void TFRM_TCKimlikRap::FormActivate(TObject* Sender) {
    TZuvuOnSorguFormEk::FormActivate(Sender);
    PayrollSession().SetZelvar_Program(226);
}

// Replaces the usual quick filters, which name fields that the card doesn't have.
void TFRM_TCKimlikRap::OnSorguExit(TObject*) {
    // Starts from an empty list, so that repeated calls replace the filters and don't pile them
    // up.
    ClearRestrictions();
    RestrictRange(CompanyField, 579, sirket1->Text().trimmed(), sirket2->Text().trimmed());
    RestrictRange(NumberField, 580, sicilno1->Text(), sicilno2->Text());
    // Field and caption advance together: grupkod is field 5 with caption 584, and detaykodu ends
    // at field 11 with caption 590. The order of the edits below must therefore match CardsSql.
    int field = GroupField, caption = 584;
    for (const TZelEdit* code : {grupkod, kod1, kod2, kod3, kod4, kod5, detaykodu})
        RestrictLike(field++, caption++, *code);
    SortBy({CompanyField, NumberField});
}

void TFRM_TCKimlikRap::RaporBtn1Click(TObject* Sender) {
    // OnSorguExit clears the list of restrictions. It therefore runs only if the clerk is on the
    // quick filter page or the list is empty; otherwise his own restrictions stay.
    if (OnSorguPCont->ActivePage() == OnSorgu || KisitLB->Items()->Count() == 0) OnSorguExit(Sender);
    TZuvuOnSorguForm::RaporBtn1Click(Sender);
    RunReport<TTCKimlikThread>();
}

#include "moc_frm_tckimlik_rap.cpp"
