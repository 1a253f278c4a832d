#pragma once

#include "framework/reports/form_values.h"
#include "platform/components/form_parser.h"
#include "platform/printing/page.h"

class Workbook;

// How an official form looks. Its program sends only names and values; captions and places are in NAME.design beside
// that program, in the notation of windows. README.md in this folder lists the elements.
class FormDesign {
public:
    // All three raise EFormError, with the file and the line where the design is wrong.
    FormDesign(QStringView text, const QString& file);
    static FormDesign LoadByName(const QString& name);  // case does not count
    static void FillTemplate(const QString& keyName, Workbook& book);

    static QStringList Names();
    // Where the designs of the build are. Tests add a folder of their own.
    static QStringList& Folders();

    // Every page of that name, or else of the second; a design whose pages have one name takes any.
    std::vector<const FormObject*> LayoutsOf(const QString& pageName, const QString& cloneRef) const;
    Page Render(const FormObject& layout, FormValues& values) const;
    std::vector<Page> Render(const QString& pageName, const QString& cloneRef, FormValues& values) const;

private:
    FormObject root_;
    QString file_;
};
