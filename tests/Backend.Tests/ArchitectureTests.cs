/*
 * Holds the code to its structure by looking at loaded assemblies, source files and embedded
 * resources instead of running a back end. It checks what the back end refers to, that features
 * stay out of each other's namespaces, that names kept in players' files are unique, and that each
 * avatar has a picture. The source check needs the repository to lie where it was compiled.
 */
using System.Reflection;
using System.Text.RegularExpressions;
using Duzu.Art;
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
            // Adding to known first ends circles. Assemblies without a DLL beside the tests are
            // noted by name but not followed.
            foreach (var name in assembly.GetReferencedAssemblies())
                if (known.Add(name.Name!) && File.Exists(Path.Combine(AppContext.BaseDirectory, name.Name + ".dll"))) Follow(Assembly.Load(name));
        }
        Follow(typeof(BackendHost).Assembly);
        // Proves that the walk found something; with an empty set the next check would pass for
        // nothing.
        Assert.Contains("Rules", known);
        Assert.DoesNotContain(known,
            name => name is "Client" or "Engine" || name.StartsWith("SkiaSharp", StringComparison.Ordinal) || name.StartsWith("SDL", StringComparison.Ordinal));
    }

    [Fact]
    public void Nobody_reaches_into_the_inside_of_a_feature()
    {
        var backend = Path.GetFullPath(Path.Combine(Repository(), "src/Backend"));
        var features = Directory.GetDirectories(Path.Combine(backend, "Features")).Select(folder => Path.GetFileName(folder)).ToArray();
        Assert.Contains("DailyBonus", features);
        foreach (var path in Directory.GetFiles(backend, "*.cs", SearchOption.AllDirectories))
        {
            var (file, text) = (Path.GetRelativePath(backend, path).Replace('\\', '/'), File.ReadAllText(path));
            if (file.StartsWith("obj/")) continue;
            // Features/DailyBonus/X.cs gives DailyBonus; a path with fewer than three parts gives
            // "", and such a file may name no feature at all.
            var home = file.Split('/') is [_, var folder, _, ..] ? folder : "";
            Assert.True(home.Length == 0 || text.Contains($"namespace Duzu.Backend.{home};"), $"{file} needs the namespace of its folder");
            // Finds "Backend.Shop;" as well as "Shop.GiftState", but not "MyShop.GiftState", since
            // no letter or dot may stand before the bare name.
            foreach (var feature in features.Where(feature => feature != home))
                Assert.False(Regex.IsMatch(text, $@"(Backend\.|(?<![.\w])){feature}(;|\.[A-Z])"), $"{file} reaches into {feature}");
        }
    }

    [Fact]
    public void What_files_remember_by_its_name_is_called_like_nothing_else()
    {
        var backend = typeof(BackendHost).Assembly;
        // Puts the short names of state classes and of SQL resources into one list, so a clash
        // between the two kinds counts as well.
        var twice = backend.GetTypes().Where(type => type.IsSubclassOf(typeof(PlayerState))).Select(type => type.Name)
            .Concat(backend.GetManifestResourceNames().Where(name => name.EndsWith(".sql")).Select(name => name.Split('/')[^1]))
            .GroupBy(name => name).Where(alike => alike.Count() > 1).Select(alike => alike.Key);
        Assert.True(!twice.Any(), $"{string.Join(", ", twice)}: players' files know it by this alone, without its folder. Call the new one otherwise.");
    }

    /// <summary>
    /// The compiler fills in the path of this source file. The first ".." takes off the file name,
    /// the other two the folders Backend.Tests and tests.
    /// </summary>
    private static string Repository([CallerFilePath] string file = "") => Path.Combine(file, "../../..");

    [Fact]
    public void Every_face_that_the_back_end_gives_or_lends_has_its_picture() =>
        Assert.Equal(PlayerStore.Avatars + ProfileFeature.Lent, Pictures.Looks["avatar"].Length);
}
