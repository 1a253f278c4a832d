#pragma once

#include "framework/reports/form_values.h"
#include "platform/components/form_parser.h"
#include "platform/printing/page.h"

// Reads the properties of an object in a design. A missing property has the default value.
class DesignObject {
public:
    explicit DesignObject(const FormObject& object) : object_(object) {}

    QString Text(QStringView name, const QString& defaultValue = {}) const;
    double Number(QStringView name, double defaultValue) const;
    bool IsOn(QStringView name, bool defaultValue = false) const;
    std::vector<FormValue> List(QStringView name) const;
    int Alignment(int defaultValue) const;

private:
    const FormValue* Find(QStringView name) const;

    const FormObject& object_;
};

// Draws the elements of `container` one below the other, each as high as it needs. If `room` is too low for them, all
// shrink in proportion.
void LayOutElements(const FormObject& container, double fontSize, FormValues& values, Page& page, const QRectF& room);
