using System.Reflection;
using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;
using Duzu.Art;
using Duzu.Backend.Players;
using Duzu.Backend.Profile;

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
        Assert.DoesNotContain(known,
            name => name is "Client" or "Engine" || name.StartsWith("SkiaSharp", StringComparison.Ordinal) || name.StartsWith("SDL", StringComparison.Ordinal));
    }

    /// <summary>What everybody may use stands in these; every other folder is a feature.</summary>
    private static readonly string[] shared_ =
    [
        "Accounts", "Api", "Events", "Friends", "Games", "Inbox", "Inventory", "Players", "Presence", "Rewards", "Store", "Tasks", "Vantor",
    ];

    [Fact]
    public void Nobody_reaches_into_the_inside_of_a_feature()
    {
        var backend = Path.GetFullPath(Path.Combine(Repository(), "src/Backend"));
        var files = Directory.GetFiles(backend, "*.cs", SearchOption.AllDirectories).Select(file => Path.GetRelativePath(backend, file))
            .Where(file => file.Split(Path.DirectorySeparatorChar)[0] is not ("obj" or "bin")).ToArray();
        var features = files.Where(file => file.Contains(Path.DirectorySeparatorChar)).Select(file => file.Split(Path.DirectorySeparatorChar)[0]).Distinct()
            .Except(shared_).ToArray();
        Assert.Contains("DailyBonus", features);
        foreach (var file in files)
        {
            var text = File.ReadAllText(Path.Combine(backend, file));
            foreach (var feature in features)
                if (!file.StartsWith(feature + Path.DirectorySeparatorChar, StringComparison.Ordinal))
                    Assert.False(Regex.IsMatch(text, $@"(Backend\.|(?<![.\w])){feature}(;|\.[A-Z])"), $"{file} reaches into {feature}");
                else Assert.True(text.Contains($"namespace Duzu.Backend.{feature};"), $"{file} needs the namespace of its folder");
        }
    }

    private static string Repository([CallerFilePath] string file = "") => Path.Combine(file, "../../..");

    [Fact]
    public void Every_face_that_the_back_end_gives_or_lends_has_its_picture() =>
        Assert.Equal(PlayerStore.Avatars + ProfileFeature.Lent, Pictures.Looks["avatar"].Length);
}
