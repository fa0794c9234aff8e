using System.Reflection;
using Duzu.Art;
using Duzu.Backend.Players;

namespace Duzu.Backend.Tests;

public sealed class ArchitectureTests
{
    [Fact]
    public void The_back_end_knows_nothing_of_the_client_and_its_window()
    {
        var known = new HashSet<string>();
        void Follow(Assembly assembly)
        {
            foreach (var name in assembly.GetReferencedAssemblies())
                if (known.Add(name.Name!) && File.Exists(Path.Combine(AppContext.BaseDirectory, name.Name + ".dll"))) Follow(Assembly.Load(name));
        }
        Follow(typeof(BackendHost).Assembly);
        Assert.Contains("Rules", known);
        Assert.DoesNotContain(known, name => name is "Client" or "Engine" || name.StartsWith("SkiaSharp", StringComparison.Ordinal) || name.StartsWith("SDL", StringComparison.Ordinal));
    }

    [Fact]
    public void Every_face_that_the_back_end_gives_has_its_picture() => Assert.Equal(PlayerStore.Avatars, Pictures.Looks["avatar"].Length);
}
