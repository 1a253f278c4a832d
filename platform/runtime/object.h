#pragma once

#include <QObject>
#include <functional>

#include "platform/runtime/event.h"
#include "platform/runtime/variant.h"

// The base of all classes whose names, base classes, properties and enumerations can be looked up at run time. Signals,
// slots and Qt's own parents are not used.
class TObject : public QObject {
    Q_OBJECT

public:
    TObject() = default;
    ~TObject() override;

    QString ClassName() const;
    // Whether this class or one of its base classes has exactly this name.
    bool InheritsFrom(QStringView className) const;
    // For a TEdit: TEdit, TCustomEdit, TWinControl, TControl, TComponent, TPersistent, TObject.
    QStringList ClassChain() const;

private:
    friend qint32 HandleOf(TObject* object);
    bool hasHandle_ = false;
};

// An object that can copy the contents of another one of its kind.
class TPersistent : public TObject {
    Q_OBJECT

public:
    // Raises EConvertError when the source is of an unrelated class.
    virtual void Assign(TPersistent* source);
};

// Finds classes by name and creates their objects: forms, components of form resources, providers. Each class is
// registered once, at start:
//   static const ClassRegistration<TEdit> registration;
class ClassRegistry {
public:
    using Factory = std::function<TObject*(TObject* owner)>;

    static void Add(const QMetaObject* type, Factory factory);
    static void Remove(const QMetaObject* type);  // unless another class has since been registered under that name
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
