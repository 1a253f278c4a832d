#pragma once

#include "framework/reports/form_values.h"
#include "platform/components/form_parser.h"
#include "platform/printing/page.h"

// What an object of a design says, or the usual where it is silent.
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

// One below the other, each as high as it needs; all give way alike when the room doesn't suffice.
void LayOutElements(const FormObject& container, double fontSize, FormValues& values, Page& page, const QRectF& room);
