#pragma once

#include <map>
#include <tuple>

#include "platform/script/script_objects.h"

// Scripting.Dictionary: values by key, in the order in which they came.
class ScriptDictionary final : public ScriptOwnedObject {
public:
    explicit ScriptDictionary(ScriptMachine& machine) : ScriptOwnedObject(machine) {}
    ~ScriptDictionary() override { ReleaseHeldValues(); }

    QString TypeName() const override { return u"Dictionary"_s; }
    int FindMember(QStringView name) const override;
    const void* MemberTableKey() const override;
    Variant Invoke(int member, Access access, std::span<Variant> arguments) override;
    std::optional<std::vector<Variant>> Items() const override;  // the keys
    void ReleaseHeldValues() override;

private:
    struct Entry {
        Variant key;
        Variant value;
    };
    // Numbers are the same key whatever their type.
    struct Key {
        int kind;
        double number;
        QString text;
        const void* object;
        bool operator<(const Key& other) const {
            return std::tie(kind, number, text, object) < std::tie(other.kind, other.number, other.text, other.object);
        }
    };

    Key KeyOf(const Variant& key) const;
    Entry* Find(const Variant& key);
    Entry& Add(const Variant& key, Variant value);
    void Remove(const Variant& key);
    void Rename(const Variant& key, const Variant& other);
    std::vector<Variant> CollectAll(Variant Entry::*part) const;

    std::map<qint64, Entry> entries_;  // by the order of their coming
    std::map<Key, qint64> positions_;
    qint64 nextPosition_ = 0;
    bool ignoresCase_ = false;
};
