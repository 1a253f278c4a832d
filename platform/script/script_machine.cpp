/*
 * Executes compiled script programs on a stack of frames of its own. A text is compiled, loaded
 * into the shared names and passed to Start, which puts the arguments on arguments_, lets Enter
 * push a frame and runs instructions until the number of frames is back at its starting value. A
 * call from script to script only pushes another frame in the same loop, while Execute, Eval and
 * calls from outside nest a new Start. Errors leave the instruction loop as exceptions, and
 * ResumeAfterError either continues in a frame with On Error Resume Next or passes them to the
 * enclosing run. The cached frame_, code_ and places_ must be renewed by SelectTopFrame after
 * every change of frames_.
 */
#include "platform/script/script_machine.h"

#include <cmath>

#include "platform/script/regular_expression.h"
#include "platform/script/script_array.h"
#include "platform/script/script_dictionary.h"
#include "platform/script/script_operators.h"

namespace {

using Type = Variant::Type;

// Limits recursion inside the script. The frames of nested runs lie in the same frames_ and count,
// too.
constexpr size_t MaxFrames = 4000;
constexpr int MaxNestedRuns = 100;  // runs inside other runs; each uses the thread's own stack

// Counted for each thread rather than each machine, because scripts of several machines that call
// each other use the same thread stack.
thread_local int nestedRuns = 0;

class NestedRun {
public:
    NestedRun() {
        // Raised before the count goes up: the destructor doesn't run for a constructor that
        // throws, so the count stays right.
        if (nestedRuns >= MaxNestedRuns) RaiseFault(ScriptFault::OutOfStackSpace);
        ++nestedRuns;
    }
    ~NestedRun() { --nestedRuns; }
    NestedRun(const NestedRun&) = delete;
    NestedRun& operator=(const NestedRun&) = delete;
};

// Reads both values as doubles if one is a Double and the other a Double or a whole number. This is the fast way for
// most arithmetic.
bool ReadDoubles(const Variant& a, const Variant& b, double& x, double& y) {
    const auto readNumber = [](const Variant& value, double& number) {
        const bool isDouble = value.VarType() == Type::Double;
        if (!isDouble && value.VarType() != Type::SmallInt && value.VarType() != Type::Integer) return false;
        number = isDouble ? value.Number() : double(value.Whole());
        return true;
    };
    // Two whole numbers give false, so they are left to the code that keeps whole results. Use x
    // and y only after true, since x may have been set although b didn't fit.
    return (a.VarType() == Type::Double || b.VarType() == Type::Double) && readNumber(a, x) && readNumber(b, y);
}

template <class Fast, class Full>
Variant Calculate(const Variant& a, const Variant& b, Fast fast, Full full) {
    double x = 0;
    double y = 0;
    if (ReadDoubles(a, b, x, y)) {
        const double result = fast(x, y);
        if (std::isfinite(result)) return result;
    }
    return full(a, b);
}

// Adds a fast way for two SmallInts. The result may be too large for a SmallInt, as in 32767 + 1 =
// 32768, so NumberOf makes the value from it. Two Integers, or a SmallInt and an Integer, end up
// in `full`.
template <class Fast, class Full>
Variant CalculateWhole(const Variant& a, const Variant& b, Fast fast, Full full) {
    const bool areSmall = a.VarType() == Type::SmallInt && b.VarType() == Type::SmallInt;
    return areSmall ? NumberOf(fast(a.Whole(), b.Whole())) : Calculate(a, b, fast, full);
}

double NumberIn(const Variant& value) {
    const Type type = value.VarType();
    if (type == Type::SmallInt || type == Type::Integer) return double(value.Whole());
    return type == Type::Double ? value.Number() : ToNumber(value);
}

// `order` is negative, zero or positive, as a is less than, equal to or greater than b.
bool IsComparisonTrue(ScriptOperator comparison, int order) {
    switch (comparison) {
        case ScriptOperator::Equal: return order == 0;
        case ScriptOperator::NotEqual: return order != 0;
        case ScriptOperator::Less: return order < 0;
        case ScriptOperator::LessEqual: return order <= 0;
        case ScriptOperator::Greater: return order > 0;
        default: return order >= 0;
    }
}

// The instruction carries the operator in `detail` and in `count` which side is a literal, which
// CompareValues needs for its rules. An unknown order, unlike a false comparison, gives Null.
Variant CompareOperands(const ScriptInstruction& instruction, const Variant& a, const Variant& b) {
    const auto comparison = ScriptOperator(instruction.detail);
    double x = 0;
    double y = 0;
    if (ReadDoubles(a, b, x, y)) return IsComparisonTrue(comparison, x < y ? -1 : x > y ? 1 : 0);
    const ValueOrder order = CompareValues(a, b, LiteralSide(instruction.count));
    return order == ValueOrder::Unknown ? Variant::Null() : Variant(IsComparisonTrue(comparison, int(order)));
}

// The result is null for a variable that holds Nothing. `Is` relies on that, as two null pointers
// are equal; whoever uses the object must check it.
AutomationObject* ObjectOf(const Variant& value) {
    if (!value.IsObject()) RaiseFault(ScriptFault::ObjectRequired, DescribeValue(value));
    return value.Object();
}

}  // namespace

Variant ScriptMachine::Run(const QString& text, ScriptKind kind) {
    // Begun before compiling, so that compiling counts towards the time limit. The run that Start
    // begins is nested in this one and doesn't set a new deadline.
    const ScriptWatch::Run run(Watch);
    std::shared_ptr<LoadedProgram> program = Names.Load(CompileScript(text, kind));
    if (!program) program = Names.Load(CompileScript(text, ScriptKind::StatementsWithoutAssumedVariables));
    // Done before the start, so that the procedures and classes of the text stay available even if
    // its main part ends with an error.
    KeepProgram(program);
    return Start(*program, program->program->main, {});
}

// Frames refer to their program by plain pointer. A program without procedures or classes can't be
// entered again later, so the shared pointer of the caller is enough and a loop of Execute calls
// doesn't fill programs_.
void ScriptMachine::KeepProgram(const std::shared_ptr<LoadedProgram>& program) {
    const bool hasNames = !program->program->procedures.empty() || !program->program->classes.empty();
    if (hasNames) programs_.push_back(program);
}

// Runs a text inside the current procedure: it sees the procedure's variables, and variables that it creates belong to
// the procedure.
Variant ScriptMachine::RunInProcedure(const QString& text, ScriptKind kind) {
    const ScriptProcedure& outerProcedure = *frame_->procedure;
    // Main code works with the global names, so the text can simply run globally. If the main
    // frame has createdVariables, however, it belongs to a text run inside a procedure, and a
    // further Execute in it must go on using the same variables.
    if (&outerProcedure == &frame_->program->program->main && !frame_->createdVariables) return Run(text, kind);
    const std::shared_ptr<LoadedProgram> program = Names.Load(CompileScript(text, kind, &outerProcedure));
    KeepProgram(program);
    // The visible names become the arguments of the text's main procedure, in the same order.
    // Constants pass missing_ to hold their position, as Enter requires exactly one argument for
    // each parameter.
    std::vector<Variant*> variables;
    for (const ScriptProcedure::VisibleName& visible : outerProcedure.visible)
        variables.push_back(visible.place.kind == ValueLocation::Constant ? &missing_ : &At(visible.place));
    if (!frame_->createdVariables) frame_->createdVariables = std::make_shared<Locals>();
    return Start(*program, program->program->main, variables, nullptr, frame_->createdVariables);
}

Variant ScriptMachine::Call(LoadedProgram& program, const ScriptProcedure& procedure, std::span<Variant> arguments,
                            const std::shared_ptr<ScriptInstance>& me) {
    // The pointers lead to the caller's own items, so `arguments` must stay where it is until the
    // call returns.
    std::vector<Variant*> pointers;
    for (Variant& argument : arguments) pointers.push_back(&argument);
    return Start(program, procedure, pointers, me.get());
}

// Runs one procedure to its end and returns its result. Whether it succeeds or throws, frames_,
// arguments_ and found_ are afterwards as they were before, because the instruction of an outer
// run that led here may still need them.
Variant ScriptMachine::Start(LoadedProgram& program, const ScriptProcedure& procedure,
                             std::span<Variant* const> arguments, ScriptInstance* me,
                             std::shared_ptr<Locals> createdVariables) {
    const NestedRun nested;
    const ScriptLocaleScope locale(Locale);
    const ScriptWatch::Run run(Watch);
    // Only the outermost run takes over the locale of the process, so it can't change in the
    // middle of a script.
    if (frames_.empty() && !HasOwnLocale) Locale = ScriptLocale::OfProcess();
    // A nested run finds elements of its own. Moving found_ into a local variable also keeps the
    // outer run's array alive meanwhile.
    Found found = std::move(found_);
    const size_t depth = frames_.size();
    const size_t argumentsBefore = arguments_.size();
    Variant result;
    const auto finish = [&] {
        // Needed also when Enter refuses the call: then there is no frame whose Leave would remove
        // the arguments.
        arguments_.resize(argumentsBefore);
        found_ = std::move(found);
    };
    arguments_.insert(arguments_.end(), arguments.begin(), arguments.end());
    try {
        Enter(program, procedure, arguments.size(), &result, me);
        frame_->createdVariables = std::move(createdVariables);
        // EScriptStopped arrives here with the frames still in place, so the handler below has to
        // leave them. After a script error that nobody handled, ResumeAfterError has already done
        // so.
        RunUntilDepth(depth);
    } catch (...) {
        while (frames_.size() > depth) Leave();
        finish();
        throw;
    }
    finish();
    return result;
}

template <class Error>
void ScriptMachine::AddPosition(Error& error) const {
    // `next` already points behind the running instruction, hence the - 1. In a frame that waits
    // for a call, this gives the instruction that made the call.
    const ScriptPosition position = frame_->procedure->PositionOf(frame_->next - 1);
    error.Line = position.line;
    error.Column = position.column;
}

// Runs until only `depth` frames are left. Exceptions of other kinds are turned into script
// errors, so that On Error Resume Next works for failures in objects and the system as well. After
// a handled error the loop enters RunInstructions again.
void ScriptMachine::RunUntilDepth(size_t depth) {
    const auto objectFailure = [](int number, const Exception& error) {
        return EScriptError(number, error.Message(), {});
    };
    while (frames_.size() > depth) {
        std::optional<EScriptError> failure;
        try {
            RunInstructions(depth);
        } catch (const EScriptError& error) {
            failure = error;
        } catch (const EAutomationError& error) {
            failure = objectFailure(error.Number(), error);
        } catch (EScriptStopped& stop) {
            // This handler must stand before the one for Exception, the base class, or a script
            // could survive its time limit with On Error Resume Next. Each enclosing run sets the
            // position anew, so in the end it is that of the statement in the outermost run.
            AddPosition(stop);
            throw;
        } catch (const Exception& error) {
            failure = objectFailure(int(ScriptFault::ObjectFailure), error);
        } catch (const std::bad_alloc&) {
            failure = EScriptError(ScriptFault::OutOfMemory);
        }
        if (failure) ResumeAfterError(*failure, depth);
    }
}

// Continues after the failed statement of the nearest procedure with On Error Resume Next. Raises the error again if
// there is none.
void ScriptMachine::ResumeAfterError(EScriptError error, size_t depth) {
    // Must come before any frame is left, since the position is read from the top frame. An error
    // from a nested run may have its position already and keeps it.
    if (error.Line == 0) AddPosition(error);
    // `handler` is the number of frames that remain. With depth 2, five frames and
    // resumesAfterErrors set in frames_[3], it goes from 5 to 4, one frame is left and frames_[3]
    // continues. Frames below `depth` belong to an outer run, which gets the error thrown to it.
    size_t handler = frames_.size();
    while (handler > depth && !frames_[handler - 1].resumesAfterErrors) --handler;
    while (frames_.size() > handler) Leave();
    if (handler == depth) throw error;
    error_->Set(error);
    frame_->next = frame_->procedure->NextStatement(frame_->next - 1);
    // The failed statement may have pushed arguments for a call that never took place. The
    // parameters of the procedure itself stay.
    arguments_.resize(frame_->arguments);
}

// Makes the last `count` items of arguments_ the parameters of a new frame. The checks come before
// the slots are allocated, so a refused call leaves stack_ and frames_ unchanged.
void ScriptMachine::Enter(LoadedProgram& program, const ScriptProcedure& procedure, size_t count, Variant* result,
                          ScriptInstance* me) {
    const size_t parameters = arguments_.size() - count;
    if (program.isUnloaded) RaiseFault(ScriptFault::ObjectNotSet);
    if (count != procedure.parameters.size()) RaiseFault(ScriptFault::WrongArguments, procedure.name);
    if (frames_.size() >= MaxFrames) RaiseFault(ScriptFault::OutOfStackSpace, procedure.name);

    // The procedure may change its parameters. So an argument that is passed by value or is no variable of the caller
    // is copied into a slot.
    Variant* const slots = stack_.Allocate(procedure.slots + int(count));
    // The copies lie behind the procedure's own slots: with 3 slots and 2 parameters, 5 are
    // allocated and a copy of the second argument goes to slots[4]. The pointer in arguments_ is
    // then turned to the copy, so the code reads every parameter in the same way.
    for (size_t i = 0; i < count; ++i) {
        Variant*& argument = arguments_[parameters + i];
        if (!procedure.parameters[i].byValue && IsVariable(argument)) continue;
        slots[procedure.slots + int(i)] = *argument;
        argument = &slots[procedure.slots + int(i)];
        // The procedure may use ReDim on its copy, which would raise ArrayLocked for a fixed
        // array.
        if (argument->IsArray() && argument->Array().isFixed) argument->UnsharedArray().isFixed = false;
    }
    frames_.push_back({.program = &program,
                       .procedure = &procedure,
                       .slots = slots,
                       .result = result,
                       .parameters = parameters,
                       .arguments = arguments_.size()});
    // push_back may have moved the frames, so the old frame_ must not be used any more.
    SelectTopFrame();
    if (!me) return;
    // SelectTopFrame ran while the frame had no fields yet, so they are set in places_ here as
    // well.
    frame_->fields = places_[ValueLocation::Field] = me->Fields();
    // The frame shares ownership of the object, so it survives if the method drops the last other
    // reference to it.
    slots[MeSlot.index] = me->shared_from_this();
}

// Should releasing the slots start a Class_Terminate procedure, it runs above this frame, which is
// removed only afterwards.
void ScriptMachine::Leave() {
    Variant* const slots = frame_->slots;
    const int count = frame_->procedure->slots + int(frame_->procedure->parameters.size());
    const size_t parameters = frame_->parameters;
    stack_.Release(slots, count);
    arguments_.resize(parameters);
    frames_.pop_back();
    SelectTopFrame();
}

void ScriptMachine::SelectTopFrame() {
    frame_ = frames_.empty() ? nullptr : &frames_.back();
    code_ = frame_ ? frame_->procedure->code.data() : nullptr;
    if (!frame_) return;
    places_[ValueLocation::Slot] = frame_->slots;
    // The cast only serves the common table. Constants must not be written: Target refuses them,
    // but At doesn't check.
    places_[ValueLocation::Constant] = const_cast<Variant*>(frame_->program->program->constants.data());
    places_[ValueLocation::Field] = frame_->fields;
}

// For places that the script itself assigns to. Instructions that store a computed result use At.
Variant& ScriptMachine::Target(ValueLocation place) {
    if (place.kind == ValueLocation::Constant) Fail(ScriptFault::IllegalAssignment);
    return At(place);
}

void ScriptMachine::RunInstructions(size_t depth) {
    using S = ScriptOp;
    while (true) {
        // `next` moves on before the instruction runs, so a jump can simply overwrite it and a
        // called procedure returns to the instruction after the call.
        const ScriptInstruction& i = code_[frame_->next++];
        Watch.Step();
        switch (i.op) {
            case S::Copy: At(i.a) = At(i.b); break;
            case S::Let: {
                Variant& value = At(i.b);
                Variant& target = Target(i.a);
                // Objects and arrays have rules of their own for assignment, which Assign applies.
                // Everything else is moved or copied directly, as this is the most frequent case.
                const bool isPlain = !value.IsObject() && !value.IsArray() && !target.IsArray();
                if (!isPlain)
                    Assign(target, value, 0);
                else if (i.detail & ScriptInstruction::MovesValue)
                    target = std::move(value);
                else
                    target = value;
                break;
            }
            case S::SetObject: {
                Variant value = i.detail & ScriptInstruction::MovesValue ? std::move(At(i.b)) : At(i.b);
                Assign(Target(i.a), std::move(value), ScriptInstruction::SetsObject);
                break;
            }
            case S::Clear:
                for (quint32 slot = 0; slot < i.count; ++slot) frame_->slots[i.a.index + slot] = Variant();
                break;

            case S::Push: arguments_.push_back(&At(i.b)); break;
            case S::PushName: PushName(i); break;
            case S::PushMissing: arguments_.push_back(&missing_); break;
            // Keeps the values of the last `count` arguments in slots. The arguments themselves
            // stay on arguments_ for the instruction that uses them up.
            case S::CopyArguments:
                for (quint32 at = 0; at < i.count; ++at)
                    frame_->slots[i.a.index + at] = *arguments_[arguments_.size() - i.count + at];
                break;

            case S::LoadName:
            case S::CallName: CallName(i); break;
            case S::StoreName: StoreName(i); break;
            case S::RefuseAssignment: Fail(ScriptFault::IllegalAssignment);
            case S::FindName: FindName(i); break;
            case S::CallValue: CallValue(At(i.b), i.count, At(i.a), i.detail); break;
            case S::StoreElement:
                StoreElement(Target(i.a), i.count, At(i.b), i.detail);
                // The target may have been an element reached through found_; this gives up the
                // hold on its array.
                found_ = {};
                break;
            case S::FindElement: FindElement(i); break;
            case S::WriteElementBack:
                // Stores only if b now differs from c. Otherwise the indices must still be
                // removed, or the next call would find them among its arguments.
                if (At(i.a).IsArray() && At(i.b) != At(i.c))
                    StoreElement(Target(i.a), i.count, At(i.b), ScriptInstruction::KeepsObjects);
                else
                    DropArguments(i.count);
                break;
            case S::GetMember: GetMember(i); break;
            case S::PutMember: PutMember(i); break;
            case S::New: CreateInstance(i); break;

            case S::Add: At(i.a) = CalculateWhole(At(i.b), At(i.c), std::plus(), AddValues); break;
            case S::Subtract: At(i.a) = CalculateWhole(At(i.b), At(i.c), std::minus(), SubtractValues); break;
            case S::Multiply: At(i.a) = CalculateWhole(At(i.b), At(i.c), std::multiplies(), MultiplyValues); break;
            case S::Divide: At(i.a) = Calculate(At(i.b), At(i.c), std::divides(), DivideValues); break;
            case S::IntegerDivide: At(i.a) = IntegerDivide(At(i.b), At(i.c)); break;
            case S::Modulo: At(i.a) = ModuloValues(At(i.b), At(i.c)); break;
            case S::Power: At(i.a) = PowerValues(At(i.b), At(i.c)); break;
            case S::Combine: At(i.a) = CombineValues(BitOperator(i.detail), At(i.b), At(i.c)); break;
            case S::Compare: At(i.a) = CompareOperands(i, At(i.b), At(i.c)); break;
            case S::Is: At(i.a) = ObjectOf(At(i.b)) == ObjectOf(At(i.c)); break;
            case S::Negate: At(i.a) = NegateValue(At(i.b)); break;
            case S::Not: At(i.a) = NotValue(At(i.b)); break;
            case S::Join: JoinTexts(i); break;

            case S::Jump: JumpTo(i.number); break;
            case S::JumpIf:
                if (ToCondition(At(i.b))) JumpTo(i.number);
                break;
            case S::JumpUnless:
                if (!ToCondition(At(i.b))) JumpTo(i.number);
                break;
            case S::ForStart: StartFor(i); break;
            case S::ForNext: {
                Variant* const limit = &At(i.b);
                // StartFor leaves the limit Empty when it fails. With On Error Resume Next the
                // script can still get here, and the loop must not go on with half-set values.
                if (limit->IsEmpty()) RaiseFault(ScriptFault::LoopNotInitialized);
                At(i.a) = CalculateWhole(At(i.a), limit[1], std::plus(), AddValues);
                break;
            }
            case S::ForTest: {
                const Variant* const limit = &At(i.b);
                const double value = NumberIn(At(i.a));
                const double last = NumberIn(limit[0]);
                // The sign of the step chooses the direction. For 10 To 1 Step -3 the body runs
                // with 10, 7, 4 and 1, and -2 ends the loop. A step of 0 counts as upwards, so
                // such a loop may go on until the script leaves it or a limit stops it.
                if (NumberIn(limit[1]) < 0 ? value >= last : value <= last) JumpTo(i.number);
                break;
            }
            case S::EachStart: StartEach(i); break;
            case S::EachNext:
                if (AdvanceEach(i)) JumpTo(i.number);
                break;

            case S::ReDim: ReDim(i); break;
            case S::OnErrorResume:
            case S::OnErrorStop:
                frame_->resumesAfterErrors = i.op == S::OnErrorResume;
                error_->Clear();
                break;
            case S::Leave: error_->Clear(); [[fallthrough]];
            case S::Return: {
                // The result and the place for it must be read before Leave, which releases the
                // slots and removes the frame.
                Variant result = std::move(At(ResultSlot));
                Variant* const wanted = frame_->result;
                Leave();
                *wanted = std::move(result);
                // At `depth` the procedure that Start entered has ended. Otherwise the loop
                // continues in the calling procedure, whose code Leave has selected.
                if (frames_.size() == depth) return;
                break;
            }
        }
    }
}

// In text = text & more, `more` is appended in place, so that a script can build a long text quickly.
void ScriptMachine::JoinTexts(const ScriptInstruction& i) {
    const ScriptArguments parts = Arguments(i.count);
    Variant& target = At(i.a);
    // Holds only if the first part is the target variable itself, not merely an equal text.
    const bool appends = &parts[0] == &target && target.IsText();
    QString text = appends ? target.Text() : QString();
    QString rest;
    bool isNull = !appends;
    // Starts at 1 when appending, since `text` already has the first part. The target stays
    // unchanged until all parts are read: with s = "ab", s & "c" & s collects "cab" and gives
    // "abcab", and a part that raises an error leaves s as it was. Null parts are skipped; only if
    // all are Null is the result Null.
    for (int part = appends; part < parts.Count(); ++part) {
        const Variant value = PlainValue(parts[part]);
        if (value.IsNull()) continue;
        isNull = false;
        const QString piece = ToScriptText(value);
        CheckTextLength(text.size() + rest.size() + piece.size());
        rest += piece;
    }
    DropArguments(i.count);
    if (appends) target = Variant();  // so that `text` is the only copy and can grow in place
    text += rest;
    target = isNull ? Variant::Null() : Variant(std::move(text));
}

namespace {

Variant ToLoopNumber(const Variant& value) {
    const Variant plain = PlainValue(value);
    if (plain.IsText() || plain.IsNull()) return ToNumber(plain);
    // Adding 0 applies the rules of arithmetic, so the loop starts with a value of a kind that
    // ForNext can go on adding to.
    return AddValues(plain, Variant::SmallInt(0));
}

}  // namespace

void ScriptMachine::StartFor(const ScriptInstruction& i) {
    Variant* const limit = &At(i.c);
    const Variant last = ToLoopNumber(limit[0]);
    // Empty marks the loop as not started. The limit is put back only after the step and the start
    // value have been converted and stored, so a failure in between is noticed by ForNext.
    limit[0] = Variant();
    limit[1] = ToLoopNumber(limit[1]);
    Target(i.a) = ToLoopNumber(At(i.b));
    limit[0] = last;
}

// Puts the items into items[0] and the position of the next one into items[1]. An array of several
// dimensions is first turned into a list. An object hands over all its items at once, so what is
// added to it during the loop isn't visited.
void ScriptMachine::StartEach(const ScriptInstruction& i) {
    const Variant collection = At(i.b);
    Variant* const items = &At(i.a);
    if (collection.IsArray()) {
        const bool isList = collection.Array().bounds.size() == 1;
        items[0] = isList ? collection : MakeArray(ItemsInOrder(collection.Array()));
    } else {
        AutomationObject* const object = ObjectOf(collection);
        if (!object) Fail(ScriptFault::ObjectNotSet);
        std::optional<std::vector<Variant>> found = object->Items();
        if (!found) RaiseFault(ScriptFault::NotACollection);
        items[0] = MakeArray(std::move(*found));
    }
    items[1] = 0;
}

bool ScriptMachine::AdvanceEach(const ScriptInstruction& i) {
    Variant* const items = &At(i.a);
    if (!items[0].IsArray()) RaiseFault(ScriptFault::LoopNotInitialized);
    const size_t position = size_t(items[1].Whole());
    if (position >= items[0].Array().items.size()) return false;
    // Moved on before the item is assigned, so an error in the assignment doesn't bring the same
    // item again.
    items[1] = int(position + 1);
    Target(i.b) = items[0].Array().items[position];
    return true;
}

void ScriptMachine::ReDim(const ScriptInstruction& i) {
    const std::vector<int> bounds = PopIndices(i.count);
    Variant& target = Target(i.a);
    if (i.detail & ScriptInstruction::Declares) {
        target = MakeArray(bounds, true);
        return;
    }
    if (target.IsArray() && target.Array().isFixed) RaiseFault(ScriptFault::ArrayLocked);
    // Without existing bounds there is nothing to preserve, so ReDim Preserve then makes a new
    // array.
    const bool preserves =
        i.detail & ScriptInstruction::Preserves && target.IsArray() && !target.Array().bounds.empty();
    if (preserves)
        ResizeArray(target.UnsharedArray(), bounds);
    else
        target = MakeArray(bounds);
}

void ScriptMachine::Reset() {
    if (IsRunning()) RaiseFault(ScriptFault::CannotPerform);
    const ScriptWatch::Run run(Watch);  // the Class_Terminate procedures of all objects share one time limit
    Names.EmptyVariables();
    // Objects that refer to each other would otherwise never be deleted.
    std::vector<std::shared_ptr<AutomationObject>> left;
    // Collects owning references first, because releasing the values of one object may delete
    // others while the set is being read. Objects already being deleted give a null pointer and
    // are skipped.
    for (ScriptOwnedObject* const ownedObject : OwnedObjects)
        if (auto object = ownedObject->weak_from_this().lock()) left.push_back(std::move(object));
    for (const std::shared_ptr<AutomationObject>& object : left)
        static_cast<ScriptOwnedObject&>(*object).ReleaseHeldValues();
    left.clear();
    // Must follow the deletion of the objects: Enter refuses every call into an unloaded program,
    // so their Class_Terminate procedures couldn't run any more.
    for (const std::shared_ptr<LoadedProgram>& program : programs_) program->isUnloaded = true;
    programs_.clear();
    Names.Clear();
    error_->Clear();
}

// Nobody can look up a line in a text that the script has generated, so its errors get the position of the statement
// that runs the text.
Variant ScriptMachine::RunGeneratedText(const QString& text, ScriptKind kind, bool globally) {
    try {
        return globally ? Run(text, kind) : RunInProcedure(text, kind);
    } catch (EScriptError& error) {
        // The frames of the text are gone by now, so frame_ is again the procedure that ran it. As
        // the line is then set, ResumeAfterError doesn't replace it.
        AddPosition(error);
        throw;
    }
}

Variant ScriptMachine::Evaluate(const QString& expression) {
    return RunGeneratedText(expression, ScriptKind::Expression, false);
}

void ScriptMachine::Execute(const QString& statements, bool globally) {
    RunGeneratedText(statements, ScriptKind::Statements, globally);
}

Variant ScriptMachine::MakeReferenceTo(const QString& procedure) {
    const ScriptSymbol* const symbol = Names.Find(FoldName(procedure));
    if (!symbol || symbol->kind != ScriptSymbol::Kind::Procedure) RaiseFault(ScriptFault::InvalidCall);
    return std::shared_ptr<AutomationObject>(std::make_shared<ProcedureReference>(*this, *symbol));
}

Variant ScriptMachine::CreateObject(const QString& className) {
    if (SameName(className, u"Scripting.Dictionary"))
        return std::shared_ptr<AutomationObject>(std::make_shared<ScriptDictionary>(*this));
    if (SameName(className, u"VBScript.RegExp"))
        return std::shared_ptr<AutomationObject>(std::make_shared<RegularExpression>());
    // The host is asked only for classes not built in above. A host without the function and one
    // that returns null lead to the same error.
    std::shared_ptr<AutomationObject> object = Host.OnCreateObject ? Host.OnCreateObject(className) : nullptr;
    if (!object) RaiseFault(ScriptFault::CannotCreateObject, className);
    return object;
}

int ScriptMachine::ShowMessage(const QString& text, int buttons, const QString& title) {
    if (!Host.AllowUI || !Host.OnMessage) RaiseFault(ScriptFault::PermissionDenied);
    // Moves the deadline when the answer arrives, except for the first 100 ms: after 5 s of
    // waiting the script gets 4.9 s more.
    const ScriptWatch::Waiting waiting(Watch);
    return Host.OnMessage(text, buttons, title);
}

QString ScriptMachine::AskUserForText(const QString& prompt, const QString& title, const QString& proposed) {
    if (!Host.AllowUI || !Host.OnQuestion) RaiseFault(ScriptFault::PermissionDenied);
    const ScriptWatch::Waiting waiting(Watch);
    return Host.OnQuestion(prompt, title, proposed);
}
