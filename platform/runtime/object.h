#pragma once

#include <QObject>
#include <functional>

#include "platform/runtime/event.h"
#include "platform/runtime/variant.h"

// The root of everything that is published: its class chain, properties and enumerations are known by name.
// Signals, slots and Qt's own parents are not used.
class TObject : public QObject {
    Q_OBJECT

public:
    TObject() = default;
    ~TObject() override;

    QString ClassName() const;
    // Exactly that name, this class or one above it.
    bool InheritsFrom(QStringView className) const;
    // TEdit, TCustomEdit, TWinControl, TControl, TComponent, TPersistent, TObject.
    QStringList ClassChain() const;

private:
    friend qint32 HandleOf(TObject* object);
    bool hasHandle_ = false;
};

// What can be copied from another of its kind.
class TPersistent : public TObject {
    Q_OBJECT

public:
    // Raises EConvertError when the source is of an unrelated class.
    virtual void Assign(TPersistent* source);
};

// Classes found by name: forms, components of form resources, providers. Registered once at start:
//   static const ClassRegistration<TEdit> registration;
class ClassRegistry {
public:
    using Factory = std::function<TObject*(TObject* owner)>;

    static void Add(const QMetaObject* type, Factory factory);
    static void Remove(const QMetaObject* type);                    // unless another class has taken the name since
    static const QMetaObject* Find(QStringView className);          // null when unknown
    static TObject* Create(QStringView className, TObject* owner);  // raises EClassNotFound
};

template <class T>
struct ClassRegistration {
    ClassRegistration() {
        ClassRegistry::Add(&T::staticMetaObject, [](TObject* owner) -> TObject* {
            if constexpr (requires { typename T::OwnerType; }) {
                auto component = std::make_unique<T>(dynamic_cast<typename T::OwnerType*>(owner));
                component->AfterConstruction();
                return component.release();
            } else {
                return new T();
            }
        });
    }
    ~ClassRegistration() { ClassRegistry::Remove(&T::staticMetaObject); }
    ClassRegistration(const ClassRegistration&) = delete;
    ClassRegistration& operator=(const ClassRegistration&) = delete;
};
