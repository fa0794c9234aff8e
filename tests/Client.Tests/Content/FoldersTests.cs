/*
 * Holds the client's folders to one order, in which nothing leans on what stands after it or
 * reaches into a feature's folder. Two tests judge the type uses that UsedTypes reads from the
 * compiled client; the other three read source text, views and resources. Those three first gather
 * which folder each name comes from, then search the files for names whose home is out of bounds.
 * PlaceOf and FolderOf turn a path into the rank and the folder that the comparisons rest on.
 */
using System.Text.RegularExpressions;
using System.Xml.Linq;

namespace Duzu.Tests;

/// <summary>A feature can be added, changed and thrown away in its folder.</summary>
public sealed class FoldersTests
{
    /// <summary>
    /// Read once from the built client and its symbols, then shared by the two tests that judge
    /// types.
    /// </summary>
    private static readonly IReadOnlyList<UsedTypes.Use> uses_ = UsedTypes.Of(typeof(Feature).Assembly);
    /// <summary>The folders in their order: each may use only those before it.</summary>
    private static readonly string[] order_ = ["Base", "Shared", "Table", "Features"];

    /// <summary>
    /// Ranks by the first part alone: "Table/Board" gives 2, and a folder outside the order, such
    /// as "Resources", gives -1.
    /// </summary>
    private static int PlaceOf(string folder) => Array.IndexOf(order_, folder.Split('/')[0]);

    private static void AssertNone(Func<UsedTypes.Use, bool> isWrong, string advice)
    {
        var found = uses_.Where(isWrong).Select(use => $"{use.From}/{use.File} uses {use.What} of {use.To}").Distinct().Order(StringComparer.Ordinal).ToArray();
        Assert.True(found.Length == 0, $"{string.Join('\n', found)}\n\n{advice}");
    }

    /// <summary>
    /// Folders of equal rank, such as two below Base, pass here. Code from outside the order has
    /// rank -1 and is let off, since it may tie everything together.
    /// </summary>
    [Fact]
    public void Nobody_looks_up() => AssertNone(use => PlaceOf(use.From) >= 0 && PlaceOf(use.To) > PlaceOf(use.From), """
        The order is Base, Shared, Table, Features. What stands below knows nothing of who uses it: let those above add rows, or hear of it through Feature; or move the file to where it belongs.
        `Match` tells everybody of the game that is on.
        """);

    /// <summary>
    /// A Use always joins two different folders, so a feature's use of itself never shows up. One
    /// feature using another has equal rank and passes the test above; it is caught here, as is
    /// code of rank -1.
    /// </summary>
    [Fact]
    public void No_folder_reaches_into_a_features() => AssertNone(use => PlaceOf(use.To) == order_.Length - 1, """
        A feature's folder is its own. What it needs of others it hears through its Feature, rows of data and events of Base; what several features share goes into Shared.
        """);

    /// <summary>The compiler reads none. "src/Client/Resources" stands beside Shared.</summary>
    [Fact]
    public void No_view_looks_up()
    {
        var files = Sources.Files(".cs", ".xml").Select(file => Path.GetRelativePath(Sources.Inside("src", "Client"), file.Path).Replace('\\', '/')).ToArray();
        // Maps names to the folders that define them. A view goes by its path below Resources:
        // "Features/X/Resources/Views/Card.xml" becomes "Views/Card" at home in "Features/X".
        // Classes go by their bare name, since elements and components are named after them. A
        // lookup, because a class in parts may have several homes.
        var homes = files.Where(file => file.EndsWith(".xml")).Select(file => (Name: Regex.Replace(file, @"^(.*/)?Resources/|\.xml$", ""), file))
            .Concat(from file in files where file.EndsWith(".cs")
                    from type in Regex.Matches(File.ReadAllText(Sources.Inside("src", "Client", file)), @"^(?:public|internal)[\w ]* class (\w+)", RegexOptions.Multiline)
                    select (Name: type.Groups[1].Value, file))
            .ToLookup(home => home.Name, home => string.Join('/', home.file.Split('/').Take(2)));
        // Each element is checked by its own name, its component and its include. One home in the
        // view's own folder, or in one that it may use, is enough to excuse a name. Views in the
        // common Resources rank 1, as Shared does.
        var found = from file in files
                    where file.EndsWith(".xml")
                    let folder = string.Join('/', file.Split('/').Take(2))
                    let place = folder.StartsWith("Resources") ? 1 : PlaceOf(folder)
                    from element in XDocument.Load(Sources.Inside("src", "Client", file)).Descendants()
                    from name in $"{element.Name} {element.Attribute("component")?.Value} {element.Attribute("include")?.Value}".Split(' ')
                    where homes[name].Any() && homes[name].All(home => home != folder && (PlaceOf(home) > place || PlaceOf(home) == order_.Length - 1))
                    select $"{file} uses {name} of {homes[name].First()}";
        Assert.True(!found.Any(), $"{string.Join('\n', found.Distinct())}\n\nWhat several use belongs below them. A feature's part of another view comes by a ViewPart of its Feature.");
    }

    /// <summary>Without the folder of one feature all others still have their words and pictures.</summary>
    [Fact]
    public void Nobody_shows_what_lies_in_a_features_folder()
    {
        var homes = new Dictionary<string, string>();
        foreach (var (path, _) in Sources.Files(".txt", ".svg", ".webp", ".png"))
        {
            var folder = FolderOf(path);
            if (PlaceOf(folder) < order_.Length - 1) continue;
            // Pictures are keyed as code names them, by the path below Resources without its
            // ending. Texts.txt gives its tokens instead: the lines that do not begin with a
            // space, as translations are indented.
            if (Path.GetFileName(path) != "Texts.txt") homes[Path.ChangeExtension(path, null).Replace('\\', '/').Split("/Resources/")[^1]] = folder;
            else foreach (var token in File.ReadLines(path).Where(line => line.Length > 0 && line[0] != ' ')) homes[token] = folder;
        }
        // Without this the test would pass unnoticed if the search above found nothing.
        Assert.NotEmpty(homes);
        // Quotes and bars are only looked at, not consumed, so "A_B|C_D" yields both names. Other
        // words in capitals match as well, but count only when a feature defines them.
        var found = from file in Sources.Files(".cs", ".xml", ".json")
                    from name in Regex.Matches(File.ReadAllText(file.Path), @"(?<=[""|])(?:[A-Z0-9_]+|Art/[\w/-]+)(?=[""|])")
                    where homes.TryGetValue(name.Value, out var home) && home != FolderOf(file.Path)
                    select $"{FolderOf(file.Path)}/{Path.GetFileName(file.Path)} shows {name.Value} of {homes[name.Value]}";
        Assert.True(!found.Any(), $"{string.Join('\n', found.Distinct())}\n\nWhat several show belongs into Base/Localisation/Texts.txt, or src/Client/Resources/Art.");
    }

    /// <summary>Constants leave no trace in what the compiler makes, and a class with parts in many folders has no home.</summary>
    [Fact]
    public void Nobody_names_what_those_above_add_to_a_class_of_all()
    {
        var files = Sources.Files(".cs").Select(file => (Folder: FolderOf(file.Path), Text: File.ReadAllText(file.Path))).ToArray();
        // Relies on the layout of the source: a class body ends at the first brace at the start of
        // a line, and members stand four spaces in. `public const int Max = 3;` in a class Limits
        // gives "Limits.Max".
        var homes = (from file in files
                     where PlaceOf(file.Folder) >= 0
                     from part in Regex.Matches(file.Text, @"^public static partial class (\w+)\s*\{(.*?)^\}", RegexOptions.Multiline | RegexOptions.Singleline)
                     from member in Regex.Matches(part.Groups[2].Value, @"^    (?:public|internal) (?:const|static) [^=({;]*?(\w+)(?= [={]|\()", RegexOptions.Multiline)
                     select (Name: $"{part.Groups[1].Value}.{member.Groups[1].Value}", file.Folder)).ToLookup(home => home.Name, home => home.Folder);
        Assert.NotEmpty(homes);
        // Overloads can give one name several homes; it is a fault only if none of them is open to
        // the file.
        var found = (from file in files
                     from name in Regex.Matches(file.Text, @"\b\w+\.\w+\b")
                     where PlaceOf(file.Folder) >= 0 && homes.Contains(name.Value)
                         && homes[name.Value].All(home => home != file.Folder && (PlaceOf(home) > PlaceOf(file.Folder) || PlaceOf(home) == order_.Length - 1))
                     select $"{file.Folder} names {name.Value} of {homes[name.Value].First()}").Distinct().ToArray();
        Assert.True(found.Length == 0, $"{string.Join('\n', found)}\n\nMove the line to what both stand on.");
    }

    /// <summary>
    /// Keeps the first two parts, joined by '/' on every platform: "Base/Core/A.cs" below the
    /// client gives "Base/Core".
    /// </summary>
    private static string FolderOf(string path) => string.Join('/', Path.GetRelativePath(Sources.Inside("src", "Client"), path).Split(Path.DirectorySeparatorChar).Take(2));
}
