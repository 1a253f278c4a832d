#pragma once

#include <gtest/gtest.h>

#include <QDir>
#include <QHash>

#include "framework/reports/graphic_report_library.h"
#include "platform/printing/print_output.h"
#include "platform/services/xml.h"

// Receives the official forms that programs print, as long as this object exists. A value that has no place on the
// form's design fails the test.
class PrintedForms {
public:
    struct SentPage {
        QString name, cloneRef;
        QHash<QString, QString> values;

        QString operator[](const char* value) const { return values.value(QString::fromUtf8(value).toUpper()); }
        bool Has(const char* value) const { return values.contains(QString::fromUtf8(value).toUpper()); }
    };

    PrintedForms() {
        library_.Export<RunGraphicReport>("RaporCalistir", [this](DataGlobal, QString request, double x, double y) {
            EXPECT_EQ(UnprintedNames(request), QStringList());
            Take(request);
            Offsets = {x, y};
            ++Runs;
        });
    }

    // Saves the last printed form as a PDF to look at, if the variable FORM_PICTURES names a folder for it.
    void Keep(const char* name) const {
        if (const QString folder = qEnvironmentVariable("FORM_PICTURES"); !folder.isEmpty())
            WritePdf(GraphicReportPages(Request), QDir(folder).filePath(QString::fromUtf8(name) + u".pdf"_s));
    }

    int Runs = 0;
    // These belong to the last printed form.
    QString Request, Design;
    std::vector<SentPage> Pages;
    QPointF Offsets;

private:
    void Take(const QString& request) {
        const XmlElement root = XmlDocument::Parse(request).Root();
        Request = request;
        Design = root.Child(u"ReportInformation").Child(u"InternalResName").Text();
        Pages.clear();
        for (const XmlElement& page : root.Descendants(u"Page")) {
            SentPage& sent = Pages.emplace_back(page.Child(u"Name").Text(), page.Child(u"CloneRef").Text());
            for (const XmlElement& param : page.Children(u"Param"))
                sent.values[param.Child(u"Name").Text().toUpper()] = param.Child(u"Value").Text();
        }
    }

    OfferedLibrary library_{GraphicReportLibraryName.toString()};
};
