/*
 * Tests TScriptControl as a host uses it: objects are added, code and expressions run, and then
 * the results, the recorded error and the state of the host objects are checked. Order and
 * LineObject are small host objects that a script reaches by member name; FindMember turns the
 * name into a number and Invoke acts on that number. The fixture gives each test a fresh order and
 * control, while the ScriptObjects tests manage lifetimes themselves. Within a test the order of
 * calls matters, since variables, code and the last error stay in the control between calls.
 */
#include "platform/script/script_control.h"

#include <gtest/gtest.h>

#include <thread>
#include <chrono>

#include "platform/script/script_error.h"

namespace {

struct Line {
    double amount = 0;
    QString name;
};

// A line of an order, as the host gives it to a script.
class LineObject final : public AutomationObject {
public:
    explicit LineObject(Line& line) : line_(line) {}
    QString TypeName() const override { return u"Line"_s; }
    int FindMember(QStringView name) const override {
        return SameName(name, u"Tutar") ? 1 : SameName(name, u"Adi") ? 2 : NoMember;
    }
    Variant Invoke(int member, Access access, std::span<Variant> arguments) override {
        if (member == 2) return line_.name;
        // A Put carries the new value as the last argument.
        if (access == Access::Put) line_.amount = arguments.back().ToDouble();
        return line_.amount;
    }

private:
    // Refers to an element of Order::Lines, so the order must outlive this object and its vector
    // must not be resized meanwhile.
    Line& line_;
};

class Order final : public AutomationObject {
public:
    QString TypeName() const override { return u"Order"_s; }
    int FindMember(QStringView name) const override {
        // These numbers must match the cases in Order::Invoke.
        for (const auto& [number, known] :
             {std::pair(1, u"SatirSayisi"), {2, u"Satir"}, {3, u"Fill"}, {4, u"Rate"}, {5, u"Fail"}})
            if (SameName(name, known)) return number;
        return NoMember;
    }
    Variant Invoke(int member, Access access, std::span<Variant> arguments) override {
        switch (member) {
            case 1: return qint64(Lines.size());
            case 2:
                // at() throws std::out_of_range for a wrong index.
                // ControlStaysUsableAfterHostException relies on this, with index 9 in an order of
                // two lines.
                return std::shared_ptr<AutomationObject>(
                    std::make_shared<LineObject>(Lines.at(size_t(arguments[0].ToInt()))));
            // Writes into the caller's argument, which shows that a script variable passed to a
            // host method can be changed by it.
            case 3: arguments[0] = u"filled"_s; return true;
            case 4:
                if (access == Access::Put) Rate = arguments[0].ToDouble();
                return Rate;
            default: throw Exception(u"Sipariş kapalı"_s);
        }
    }
    // Supplies the values for For Each: here the names of the lines, not line objects.
    std::optional<std::vector<Variant>> Items() const override {
        std::vector<Variant> items;
        for (const Line& line : Lines) items.push_back(line.name);
        return items;
    }

    std::vector<Line> Lines{{100, u"Elma"_s}, {50.5, u"Armut"_s}};
    double Rate = 0.15;
};

struct ScriptControl : testing::Test {
    std::shared_ptr<Order> order = std::make_shared<Order>();
    TScriptControl control;
};

}  // namespace

TEST_F(ScriptControl, FormulaReadsAndChangesHostObjects) {
    // With true as the third argument, the script can use the members without the object's name,
    // as in SatirSayisi or Rate.
    control.AddObject(u"Siparis"_s, order, true);
    control.ExecuteStatement(
        uR"(RESULT = 0
For i = 0 To SatirSayisi - 1
  RESULT = RESULT + Satir(i).Tutar
  names = names & Siparis.Satir(i).Adi
Next
Rate = Rate * 2
Satir(1).Tutar = 60
For Each name In Siparis : all = all & name & " " : Next
Fill text)"_s);
    // The loop adds 100 + 50.5 before the script sets the second amount to 60, so the sum stays
    // 150.5.
    EXPECT_EQ(control.Eval(u"result"_s), Variant(150.5));
    EXPECT_EQ(control.Eval(u"names"_s), Variant(u"ElmaArmut"_s));
    EXPECT_EQ(control.Eval(u"all"_s), Variant(u"Elma Armut "_s));
    EXPECT_EQ(control.Eval(u"text"_s), Variant(u"filled"_s));
    EXPECT_EQ(order->Rate, 0.3);
    EXPECT_EQ(order->Lines[1].amount, 60);
}

TEST_F(ScriptControl, DeclaredVariableHidesHostMember) {
    control.AddObject(u"Siparis"_s, order, true);
    control.ExecuteStatement(u"Dim Rate : Rate = 5"_s);
    // The plain name means the script's variable and the qualified one the host's member: 5 +
    // 0.15.
    EXPECT_EQ(control.Eval(u"Rate + Siparis.Rate"_s), Variant(5.15));
    EXPECT_EQ(order->Rate, 0.15);
}

TEST_F(ScriptControl, CodeAndVariablesStayUntilReset) {
    control.AddCode(u"Function Twice(n) : Twice = n * 2 : End Function"_s);
    control.ExecuteStatement(u"x = Twice(4)"_s);
    control.ExecuteStatement(u"x = x + 1"_s);
    // Twice(4) gives 8, and the next statement still finds x and adds 1.
    EXPECT_EQ(control.Eval(u"x"_s), Variant::SmallInt(9));
    EXPECT_EQ(control.Run(u"twice"_s, {Variant(2.5)}), Variant(5.0));
    const std::shared_ptr<AutomationObject> code = control.CodeObject();
    std::vector<Variant> arguments{Variant(3.0)};
    EXPECT_EQ(code->Invoke(code->FindMember(u"TWICE"), AutomationObject::Access::Call, arguments), Variant(6.0));
    EXPECT_EQ(control.CodeObject(u"other"), nullptr);

    control.Reset();
    // After Reset, x is an unknown name, which reads as Empty instead of raising an error.
    EXPECT_TRUE(control.Eval(u"x"_s).IsEmpty());
    EXPECT_THROW(control.Run(u"Twice"_s, {Variant(1)}), EScriptError);
    // A code object that the host still holds stays usable after Reset but no longer finds the old
    // functions.
    EXPECT_EQ(code->FindMember(u"Twice"), AutomationObject::NoMember);
}

TEST_F(ScriptControl, ErrorHasNumberLineAndColumn) {
    control.AddObject(u"Siparis"_s, order);
    // The second line starts with two spaces, so its statement is at column 3. Lines and columns
    // count from 1, and "\r\n" is a single line break.
    EXPECT_THROW(control.ExecuteStatement(u"x = 1\r\n  x = CInt(\"a\")"_s), EScriptError);
    EXPECT_EQ(control.Error().Number, 13);
    EXPECT_EQ(control.Error().Line, 2);
    EXPECT_EQ(control.Error().Column, 3);
    EXPECT_EQ(control.Error().Description, u"Type mismatch: 'CInt'"_s);
    EXPECT_EQ(control.Error().Source, u"VBScript runtime error"_s);

    EXPECT_THROW(control.Eval(u"1 +"_s), EScriptError);
    EXPECT_EQ(control.Error().Number, 1002);
    EXPECT_EQ(control.Error().Source, u"VBScript compilation error"_s);

    EXPECT_THROW(control.ExecuteStatement(u"Siparis.Fail"_s), EScriptError);
    EXPECT_EQ(control.Error().Description, u"Sipariş kapalı"_s);
    // x kept the 1 from before the error. This successful Eval also clears the error, so the
    // checks of Error() have to come before it.
    EXPECT_EQ(control.Eval(u"x"_s), Variant::SmallInt(1));
    EXPECT_EQ(control.Error().Number, 0);
}

TEST_F(ScriptControl, EndlessLoopStopsAtTimeout) {
    control.Timeout = 20;
    // On Error Resume Next must not swallow the timeout, or the loop would go on forever.
    EXPECT_THROW(control.ExecuteStatement(u"On Error Resume Next\nDo : Loop"_s), Exception);
    EXPECT_EQ(control.Eval(u"1 + 1"_s), Variant::SmallInt(2));

    control.ExecuteStatement(u"x = 5"_s);
    EXPECT_EQ(control.Eval(u"x"_s), Variant::SmallInt(5));
}

TEST_F(ScriptControl, ScriptCannotExtendItsTimeout) {
    control.Timeout = 20;
    control.AddObject(u"Engine"_s, control.Interface());
    // Whatever the script does to Engine.Timeout, the nested loop must end and the host's 20 must
    // remain.
    EXPECT_THROW(control.ExecuteStatement(u"Engine.Timeout = -1 : Engine.ExecuteStatement \"Do : Loop\""_s), Exception);
    EXPECT_EQ(control.Timeout, 20);

    TScriptControl other;
    other.Timeout = TScriptControl::NoTimeout;
    control.AddObject(u"Other"_s, other.Interface());
    // The loop runs in a control without a limit, but the limit of the calling control still has
    // to stop it.
    EXPECT_THROW(control.ExecuteStatement(u"Other.ExecuteStatement \"Do : Loop\""_s), Exception);
}

TEST_F(ScriptControl, TimeoutExcludesWaitingForUser) {
    control.Timeout = 1000;
    control.Host().OnMessage = [](const QString&, int, const QString&) {
        // Sleeps longer than the timeout of 1000 ms. If the wait counted, the loop after MsgBox
        // would be stopped.
        std::this_thread::sleep_for(std::chrono::milliseconds(1100));
        return 1;
    };
    EXPECT_NO_THROW(control.ExecuteStatement(u"MsgBox \"Devam?\" : For i = 1 To 100 : Next"_s));
}

TEST_F(ScriptControl, ControlStaysUsableAfterHostException) {
    control.AddObject(u"Siparis"_s, order);
    // The host's own exception type reaches the caller unchanged, even from inside a procedure,
    // and Reset must work after the interrupted call.
    EXPECT_THROW(control.ExecuteStatement(u"Sub S : x = Siparis.Satir(9) : End Sub : S"_s), std::out_of_range);
    EXPECT_NO_THROW(control.Reset());
}

TEST_F(ScriptControl, HostShowsMessagesAndCreatesObjects) {
    QString shown;
    control.Host().OnMessage = [&](const QString& text, int buttons, const QString& title) {
        shown = text + u'|' + QString::number(buttons) + u'|' + title;
        // 6 is the value of vbYes, and the 4 expected below is that of vbYesNo.
        return 6;
    };
    control.Host().OnQuestion = [](const QString& prompt, const QString&, const QString& proposed) {
        return prompt + proposed;
    };
    control.Host().OnCreateObject = [this](const QString& name) { return name == u"Siparis.Liste" ? order : nullptr; };
    control.ExecuteStatement(
        u"answer = MsgBox(\"Silinsin mi?\", vbYesNo, \"Onay\") : text = InputBox(\"ay\", , \"3\")"_s);
    EXPECT_EQ(shown, u"Silinsin mi?|4|Onay"_s);
    EXPECT_EQ(control.Eval(u"answer = vbYes"_s), Variant(true));
    EXPECT_EQ(control.Eval(u"text"_s), Variant(u"ay3"_s));
    EXPECT_EQ(control.Eval(u"CreateObject(\"Siparis.Liste\").SatirSayisi"_s), Variant::SmallInt(2));
    // This forbids MsgBox even though a handler is still set.
    control.Host().AllowUI = false;
    EXPECT_THROW(control.Eval(u"MsgBox(\"x\")"_s), EScriptError);
}

TEST_F(ScriptControl, ScriptCanUseItsOwnControl) {
    control.AddObject(u"Engine"_s, control.Interface());
    // The script adds F to the control that is running it and calls it in three ways: x is 7 + 7
    // and y is 7, together 21.
    control.ExecuteStatement(
        u"Engine.AddCode \"Function F() : F = 7 : End Function\"\n"
        u"x = Engine.Eval(\"F()\") + Engine.Run(\"F\") : Engine.Timeout = 5000\n"
        u"y = Engine.Modules(\"Global\").CodeObject.F"_s);
    EXPECT_EQ(control.Eval(u"x + y"_s), Variant::SmallInt(21));
    EXPECT_EQ(control.Timeout, 5000);
    // A running script can't reset its own control.
    EXPECT_THROW(control.ExecuteStatement(u"Engine.Reset"_s), EScriptError);
}

TEST(ScriptObjects, AreReleasedWithTheirScript) {
    const std::shared_ptr<Order> order = std::make_shared<Order>();
    Variant kept;
    {
        TScriptControl control;
        control.AddObject(u"Siparis"_s, order);
        control.ExecuteStatement(
            uR"(
Class Node
  Public Other, Held
  Public Function F() : F = 1 : End Function
End Class
Set a = New Node : Set b = New Node
Set a.Other = b : Set b.Other = a : Set a.Held = Siparis)"_s);
        // Keeps a node beyond the life of its control. The nodes a and b refer to each other, so
        // counting references alone would never free them or the order in Held.
        kept = control.Eval(u"a"_s);
    }
    // Only the local pointer is left, so the control let go of the order despite the cycle and the
    // kept node.
    EXPECT_EQ(order.use_count(), 1);
    AutomationObject& object = *kept.ToObject();
    // The kept object still knows the name F, but calling it raises an error because its script is
    // gone.
    EXPECT_THROW(object.Invoke(object.FindMember(u"F"), AutomationObject::Access::Call, {}), EScriptError);
}

// Each node owns the next one, so a release that recursed would nest 20000 calls deep and could
// overflow the stack. Class_Terminate counts the nodes, which proves that each one was ended.
TEST(ScriptObjects, LongChainIsReleasedWithoutRecursion) {
    TScriptControl control;
    control.ExecuteStatement(
        uR"(
Class Node
  Public Next_
  Private Sub Class_Terminate() : ended = ended + 1 : End Sub
End Class
ended = 0 : Set head = Nothing
For i = 1 To 20000
  Set n = New Node : Set n.Next_ = head : Set head = n
Next
Set n = Nothing : Set head = Nothing)"_s);
    EXPECT_EQ(control.Eval(u"ended"_s), Variant::SmallInt(20000));
}
