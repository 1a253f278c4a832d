/*
 * Covers the object model: class names and ancestry, creation by registered name, integer handles,
 * events and exceptions. A registration and a handle are both tied to the lifetime of a C++
 * object, so the tests end that lifetime and look again. TStringList serves as the sample class.
 */
#include "platform/runtime/object.h"

#include <gtest/gtest.h>

#include "platform/runtime/exceptions.h"
#include "platform/runtime/handles.h"
#include "platform/runtime/string_list.h"

TEST(Object, ClassesAreKnownByName) {
    TStringList list;
    EXPECT_EQ(list.ClassName(), u"TStringList");
    EXPECT_EQ(list.ClassChain(), (QStringList{u"TStringList"_s, u"TStrings"_s, u"TPersistent"_s, u"TObject"_s}));
    EXPECT_TRUE(list.InheritsFrom(u"TStrings"));
    // Ancestry is matched by exact case, while the registry below ignores case. The chain stops at
    // TObject, so Qt's own base class isn't reported.
    EXPECT_FALSE(list.InheritsFrom(u"tstrings"));
    EXPECT_FALSE(list.InheritsFrom(u"QObject"));
}

TEST(ClassRegistry, FindsAndCreatesRegisteredClasses) {
    EXPECT_EQ(ClassRegistry::Find(u"TStringList"), nullptr);
    {
        // The class is registered while this object lives. Leaving the block withdraws it, which
        // is why the Create() after it throws.
        const ClassRegistration<TStringList> registration;
        EXPECT_EQ(ClassRegistry::Find(u"tstringlist"), &TStringList::staticMetaObject);
        const std::unique_ptr<TObject> created(ClassRegistry::Create(u"TStringList", nullptr));
        EXPECT_EQ(created->ClassName(), u"TStringList");
    }
    try {
        ClassRegistry::Create(u"TStringList", nullptr);
        FAIL();
    } catch (const EClassNotFound& error) {
        EXPECT_EQ(error.Message(), u"Class TStringList not found");
    }
}

TEST(Handles, HandleIsValidWhileItsObjectExists) {
    EXPECT_EQ(HandleOf(nullptr), 0);
    EXPECT_EQ(ObjectOf(0), nullptr);
    auto list = std::make_unique<TStringList>();
    const qint32 handle = HandleOf(list.get());
    EXPECT_GT(handle, 32);
    EXPECT_EQ(HandleOf(list.get()), handle);
    EXPECT_EQ(ObjectOf<TStringList>(handle), list.get());
    const TObject other;
    // A live handle still gives null when its object isn't of the requested class: a plain TObject
    // is no TPersistent.
    EXPECT_EQ(ObjectOf<TPersistent>(HandleOf(const_cast<TObject*>(&other))), nullptr);
    list.reset();
    EXPECT_EQ(ObjectOf(handle), nullptr);
    // The next object gets another handle, so a stale one doesn't come to stand for it.
    const TStringList next;
    EXPECT_NE(HandleOf(const_cast<TStringList*>(&next)), handle);
}

TEST(Event, HandlerMayClearItsEvent) {
    TNotifyEvent event;
    // Calling an event without a handler does nothing.
    event(nullptr);
    int calls = 0;
    event = TNotifyEvent(
        [&, text = u"whole while it runs"_s](TObject*) {
            // Clearing drops the event's hold on the running handler. Its captured text is read
            // afterwards, so the call itself must keep the handler alive until it returns.
            event.Clear();
            calls += int(text.size() > 0);
        },
        u"Once"_s);
    EXPECT_EQ(event.HandlerName(), u"Once");
    event(nullptr);
    event(nullptr);
    EXPECT_EQ(calls, 1);
    EXPECT_FALSE(event);
}

TEST(Exceptions, CarryTheirTextAndName) {
    try {
        Abort();
    } catch (const Exception& error) {
        EXPECT_EQ(error.ClassName(), u"EAbort");
        EXPECT_EQ(error.Message(), u"Operation aborted");
    }
    const EZeroDivide error(u"sıfır"_s, 12);
    EXPECT_EQ(error.ClassName(), u"EZeroDivide");
    EXPECT_STREQ(error.what(), "sıfır");
    EXPECT_EQ(error.HelpContext(), 12);
}
