/*
 * Builds the form, grid, fields, columns and records that the grid tests start from. GoogleTest
 * makes a new fixture object for each test, so changes made in one don't reach the next. Tests add
 * records and find columns through the helpers, then compare the rows as one line of text.
 */
#pragma once

#include <gtest/gtest.h>

#include "platform/controls/form.h"
#include "platform/grids/cx_grid.h"
#include "tests/support/printers.h"

// A grid with four employees in two branches.
class CxGrid : public testing::Test {
protected:
    CxGrid() {
        grid_.SetParent(&form_);
        grid_.SetAlign(TControl::alClient);
        form_.SetBounds(0, 0, 640, 320);
        view_.SetFilterCaseInsensitive(true);
        view_.BindFields({{u"NO"_s, ftString},
                          {u"AD"_s, ftString},
                          {u"SUBE"_s, ftString},
                          {u"UCRET"_s, ftFloat},
                          {u"GIRIS"_s, ftDateTime}});
        const std::pair<const char16_t*, const char16_t*> columns[] = {
            {u"NO", u"Sicil No"}, {u"AD", u"Adı"}, {u"SUBE", u"Şube"}, {u"UCRET", u"Ücreti"}, {u"GIRIS", u"Giriş"}};
        for (const auto& [field, caption] : columns) {
            TcxGridColumn& column = *view_.CreateColumn();
            column.SetFieldName(QString::fromUtf16(field));
            column.SetCaption(QString::fromUtf16(caption));
        }
        view_.Column(3)->DisplayFormat = u"#,###,0.00;-#,###,0.00"_s;
        view_.Column(3)->SetAlignment(TControl::taRightJustify);
        Add(u"0007"_s, u"Şule"_s, u"Merkez"_s, 1250.5);
        Add(u"0012"_s, u"ali"_s, u"İzmir"_s, 900);
        Add(u"0009"_s, u"Çiğdem"_s, u"Merkez"_s, 33000);
        Add(u"0001"_s, u"IŞIK"_s, u"İzmir"_s, -5);
    }
    void Add(const QString& no, const QString& name, const QString& branch, double wage) {
        view_.AppendRecords(1, [&](std::vector<Variant>& record) {
            // The values must stand in the order given to BindFields.
            record = {no, name, branch, wage, Variant::Date(45366)};
            return true;
        });
    }
    // Looks up the position on each call, so it still finds a column that has moved. The field
    // must exist, as the index is passed on unchecked.
    TcxGridColumn& Column(QStringView field) const { return *view_.Column(view_.IndexOfField(field)); }
    QString Shown() const {
        QStringList rows;
        for (int row = 0; row < view_.RowCount(); ++row) {
            const CxRows::Group* const group = view_.Rows().GroupAt(row);
            // A footer belongs to a group too, which its sum needs. It must be told apart first,
            // or it would be taken for a title.
            if (view_.Rows().IsFooter(row))
                rows.append(u'=' + Column(u"UCRET").TextOfSummary(view_.Rows().Summary(Column(u"UCRET"), group)));
            else
                rows.append(group ? u'[' + group->text + u']' : view_.DataText(view_.RecordAt(row), Column(u"AD")));
        }
        return rows.join(u' ');
    }

    // The order matters: grid_ is built with form_, and view_ is taken from grid_.
    TForm form_;
    TcxGrid grid_{&form_};
    TcxGridTableView& view_ = *grid_.View();
};
