/*
 * Makes xunit run tests under the synchronization context that was current before the framework
 * set its own. The two attributes name discoverers, which wrap each fact or row of data in a Case.
 * From there the call goes down through CaseRunner and Runner to Invoker, and the middle classes
 * exist just to hand on their arguments and create the next one. Invoker does the real work: it
 * remembers the context before the test method is invoked and sets it again directly before the
 * call.
 */
using System.Reflection;
using Xunit.Abstractions;
using Xunit.Sdk;

// The test framework puts a context of its own around the stage's, and at the end of a test waits for whatever was begun
// under it. When that is a moment too late for the last step, it waits for ever. So tests run under the stage's own.

[XunitTestCaseDiscoverer("OnMainThread+Facts", "Client.Tests")]
public class FactAttribute : Xunit.FactAttribute;

/// <summary>
/// The discoverer is named by text: the type's reflection name, with a plus before the nested
/// class, and then its assembly. Renaming either compiles without complaint, but xunit no longer
/// finds the discoverer.
/// </summary>
[XunitTestCaseDiscoverer("OnMainThread+Theories", "Client.Tests")]
public sealed class TheoryAttribute : Xunit.TheoryAttribute;

public static class OnMainThread
{
    public sealed class Facts(IMessageSink sink) : FactDiscoverer(sink)
    {
        protected override IXunitTestCase CreateTestCase(ITestFrameworkDiscoveryOptions options, ITestMethod method, IAttributeInfo fact) =>
            new Case(DiagnosticMessageSink, options.MethodDisplayOrDefault(), options.MethodDisplayOptionsOrDefault(), method);
    }

    /// <summary>
    /// A row of data becomes a case of its own, with the row as the arguments of the test method. A
    /// fact passes no row.
    /// </summary>
    public sealed class Theories(IMessageSink sink) : TheoryDiscoverer(sink)
    {
        protected override IEnumerable<IXunitTestCase> CreateTestCasesForDataRow(ITestFrameworkDiscoveryOptions options, ITestMethod method,
            IAttributeInfo theory, object[] row) =>
            [new Case(DiagnosticMessageSink, options.MethodDisplayOrDefault(), options.MethodDisplayOptionsOrDefault(), method, row)];
    }

    public sealed class Case : XunitTestCase
    {
        /// <summary>
        /// xunit creates a case without arguments when it deserializes one, and fills it
        /// afterwards. The attribute makes the compiler warn whoever calls this by hand.
        /// </summary>
        [Obsolete("For the test framework")] public Case() { }
        public Case(IMessageSink sink, TestMethodDisplay display, TestMethodDisplayOptions options, ITestMethod method, object[]? row = null) : base(sink,
            display, options, method, row)
        { }

        /// <summary>
        /// The base class would start the usual runner here, and the chain down to Invoker would
        /// not come about.
        /// </summary>
        public override Task<RunSummary> RunAsync(IMessageSink sink, IMessageBus bus, object[] arguments, ExceptionAggregator faults,
            CancellationTokenSource cancel) =>
            new CaseRunner(this, DisplayName, SkipReason, arguments, TestMethodArguments, bus, faults, cancel).RunAsync();
    }

    private sealed class CaseRunner(IXunitTestCase test, string name, string skip, object[] arguments, object[] row, IMessageBus bus,
        ExceptionAggregator faults, CancellationTokenSource cancel)
        : XunitTestCaseRunner(test, name, skip, arguments, row, bus, faults, cancel)
    {
        protected override XunitTestRunner CreateTestRunner(ITest test, IMessageBus bus, Type type, object[] arguments, MethodInfo method,
            object[] row, string skip,
            IReadOnlyList<BeforeAfterTestAttribute> around, ExceptionAggregator faults, CancellationTokenSource cancel) =>
            new Runner(test, bus, type, arguments, method, row, skip, around, faults, cancel);
    }

    private sealed class Runner(ITest test, IMessageBus bus, Type type, object[] arguments, MethodInfo method, object[] row, string skip,
        IReadOnlyList<BeforeAfterTestAttribute> around, ExceptionAggregator faults, CancellationTokenSource cancel)
        : XunitTestRunner(test, bus, type, arguments, method, row, skip, around, faults, cancel)
    {
        protected override Task<decimal> InvokeTestMethodAsync(ExceptionAggregator faults) =>
            new Invoker(Test, MessageBus, TestClass, ConstructorArguments, TestMethod, TestMethodArguments, BeforeAfterAttributes, faults,
                CancellationTokenSource).RunAsync();
    }

    private sealed class Invoker(ITest test, IMessageBus bus, Type type, object[] arguments, MethodInfo method, object[] row,
        IReadOnlyList<BeforeAfterTestAttribute> around, ExceptionAggregator faults, CancellationTokenSource cancel)
        : XunitTestInvoker(test, bus, type, arguments, method, row, around, faults, cancel)
    {
        /// <summary>
        /// Belongs to one invocation. It is written before the method is invoked and read when it
        /// is called.
        /// </summary>
        private SynchronizationContext? stage_;

        protected override Task BeforeTestMethodInvokedAsync()
        {
            // By now the test class has been constructed, so a context that its constructor made
            // current is the one found here. The framework sets its own after this step.
            stage_ = SynchronizationContext.Current;
            return base.BeforeTestMethodInvokedAsync();
        }

        protected override object CallTestMethod(object instance)
        {
            // This has to be the last thing before the call: set any earlier, it would be replaced
            // by the framework's context again.
            SynchronizationContext.SetSynchronizationContext(stage_);
            return base.CallTestMethod(instance);
        }
    }
}
