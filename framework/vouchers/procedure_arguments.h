#pragma once

#include "framework/data/zsp_call.h"

// An argument of an accounting procedure, written by its type. Numbers always have a decimal point, whatever the
// session's format is.
class Argument {
public:
    Argument(const QString& text) : text_(u'$' + text) {}
    Argument(const char16_t* text) : Argument(QString::fromUtf16(text)) {}
    Argument(QChar letter) : Argument(QString(letter)) {}
    Argument(int number) : text_(u'#' + QString::number(number)) {}
    Argument(double number);

    static Argument Date(TDateTime date);
    static Argument PresentMoment();
    static Argument Null();

    const QString& Text() const { return text_; }

private:
    Argument() = default;
    QString text_;
};

void RunProcedure(TZSPCall& call, const QString& name, std::initializer_list<Argument> arguments);
