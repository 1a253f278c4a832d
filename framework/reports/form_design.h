#pragma once

#include "framework/reports/form_values.h"
#include "platform/components/form_parser.h"
#include "platform/printing/page.h"

class Workbook;

// The design of an official form. The program sends only names and values; the captions and positions are in
// NAME.design beside the program, in the notation of .form files. README.md in this folder lists the elements.
class FormDesign {
public:
    // This constructor, LoadByName and FillTemplate raise EFormError; an error in a design is reported with its file
    // and line.
    FormDesign(QStringView text, const QString& file);
    static FormDesign LoadByName(const QString& name);  // ignores case
    static void FillTemplate(const QString& keyName, Workbook& book);

    static QStringList Names();
    // The folders that are searched for designs. Tests add a folder of their own.
    static QStringList& Folders();

    // Returns all pages named `pageName`, or else all named `cloneRef`. If there are none, but all pages of the design
    // share one name, returns all of them.
    std::vector<const FormObject*> LayoutsOf(const QString& pageName, const QString& cloneRef) const;
    Page Render(const FormObject& layout, FormValues& values) const;
    std::vector<Page> Render(const QString& pageName, const QString& cloneRef, FormValues& values) const;

private:
    FormObject root_;
    QString file_;
};
