#pragma once

#include <span>

#include "platform/script/script_text.h"
#include "platform/script/script_value.h"

// What the functions of the language need of the script that calls them.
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
    bool HasOwnLocale = false;      // by SetLocale
    quint32 RandomState = 0x50000;  // the state behind Rnd
};

// The arguments of a call: the caller's variables and values themselves.
class ScriptArguments {
public:
    ScriptArguments(const std::vector<Variant*>& all, size_t first)
        : all_(all), first_(first), count_(int(all.size() - first)) {}

    int Count() const { return count_; }
    bool Has(int index) const { return index < count_ && !IsMissing((*this)[index]); }
    const Variant& operator[](int index) const { return Variable(index); }
    Variant& Variable(int index) const { return *all_[first_ + size_t(index)]; }

    // Converted, or what is given when the argument was left out.
    QString Text(int index, const QString& otherwise = {}) const;
    int Long(int index, int otherwise = 0) const;
    bool Flag(int index, bool otherwise = false) const;
    bool IgnoresCase(int index) const;  // vbTextCompare: case does not count

private:
    const std::vector<Variant*>& all_;  // of all calls that run
    size_t first_;
    int count_;
};

struct Intrinsic {
    QString name;
    int minArguments;  // arguments
    int maxArguments;
    Variant (*function)(ScriptServices& services, ScriptArguments arguments);
};

// Names are folded here.
const Intrinsic* FindIntrinsic(const QString& name);
const Variant* FindIntrinsicConstant(const QString& name);
inline bool IsIntrinsic(const QString& name) { return FindIntrinsic(name) != nullptr; }
QStringList IntrinsicNames();  // of the functions, as they are usually written

using IntrinsicList = std::span<const Intrinsic>;
IntrinsicList ConversionIntrinsics();
IntrinsicList MathIntrinsics();
IntrinsicList TextIntrinsics();
IntrinsicList ByteIntrinsics();
IntrinsicList DateIntrinsics();
IntrinsicList FormatIntrinsics();
IntrinsicList ArrayIntrinsics();
IntrinsicList ServiceIntrinsics();
