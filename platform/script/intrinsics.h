#pragma once

#include <span>

#include "platform/script/script_text.h"
#include "platform/script/script_value.h"

// Gives the built-in functions what they need from the script that calls them.
class ScriptServices {
public:
    virtual ~ScriptServices() = default;

    virtual Variant Evaluate(const QString& expression) = 0;
    virtual void Execute(const QString& statements, bool globally) = 0;
    virtual Variant MakeReferenceTo(const QString& procedure) = 0;
    virtual Variant ErrorObject() = 0;
    virtual Variant CreateObject(const QString& className) = 0;
    virtual int ShowMessage(const QString& text, int buttons, const QString& title) = 0;
    virtual QString AskUserForText(const QString& prompt, const QString& title, const QString& proposed) = 0;

    ScriptLocale Locale = ScriptLocale::OfProcess();
    bool HasOwnLocale = false;      // set by SetLocale
    quint32 RandomState = 0x50000;  // of the generator behind Rnd
};

// The arguments of a call. They are the caller's own variables and values, not copies.
class ScriptArguments {
public:
    ScriptArguments(const std::vector<Variant*>& all, size_t first)
        : all_(all), first_(first), count_(int(all.size() - first)) {}

    int Count() const { return count_; }
    bool Has(int index) const { return index < count_ && !IsMissing((*this)[index]); }
    const Variant& operator[](int index) const { return Variable(index); }
    Variant& Variable(int index) const { return *all_[first_ + size_t(index)]; }

    // These return the converted argument, or `otherwise` if the argument was left out.
    QString Text(int index, const QString& otherwise = {}) const;
    int Long(int index, int otherwise = 0) const;
    bool Flag(int index, bool otherwise = false) const;
    bool IgnoresCase(int index) const;  // true for vbTextCompare, false for vbBinaryCompare

private:
    const std::vector<Variant*>& all_;  // arguments of all running calls; those of this call begin at first_
    size_t first_;
    int count_;
};

struct Intrinsic {
    QString name;
    int minArguments;
    int maxArguments;
    Variant (*function)(ScriptServices& services, ScriptArguments arguments);
};

// These expect names that FoldName has converted.
const Intrinsic* FindIntrinsic(const QString& name);
const Variant* FindIntrinsicConstant(const QString& name);
inline bool IsIntrinsic(const QString& name) { return FindIntrinsic(name) != nullptr; }
QStringList IntrinsicNames();  // names of the functions in their usual spelling

using IntrinsicList = std::span<const Intrinsic>;
IntrinsicList ConversionIntrinsics();
IntrinsicList MathIntrinsics();
IntrinsicList TextIntrinsics();
IntrinsicList ByteIntrinsics();
IntrinsicList DateIntrinsics();
IntrinsicList FormatIntrinsics();
IntrinsicList ArrayIntrinsics();
IntrinsicList ServiceIntrinsics();
