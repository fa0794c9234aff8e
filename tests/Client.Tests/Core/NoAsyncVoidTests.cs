using System.Reflection;

namespace Duzu.Tests;

public class NoAsyncVoidTests
{
    /// <summary>A test run waits for such methods for ever; Log.Watch is for work that nobody waits for.</summary>
    [Fact]
    public void Nothing_is_async_void()
    {
        var found = from assembly in new[] { typeof(Startup), typeof(Backend.BackendHost), typeof(BaseSimulationRoom), typeof(Engine.Stage), typeof(Engine.Clock) }.Select(part => part.Assembly)
                    from type in assembly.GetTypes()
                    from method in type.GetMethods(BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
                    where method.ReturnType == typeof(void) && method.GetCustomAttribute<AsyncStateMachineAttribute>() != null
                    select $"{type.Name}.{method.Name}";
        Assert.Empty(found);
    }
}
