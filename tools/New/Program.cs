using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;

if (args is not [var name] || !Regex.IsMatch(name, "^([A-Z][a-z0-9]+)+$"))
{
    Console.Error.WriteLine("New NAME: writes the skeleton of a feature, such as LuckyWheel, and lists what is already known of it.");
    return 1;
}
var repository = Path.GetFullPath(Path.Combine(Here(), "../.."));
var template = Path.Combine(Here(), "Template");
Known.List(repository, name);

var words = Regex.Replace(name, "(?<!^)([A-Z])", " $1");
var (title, constant, small) =
    (name[..1] + words[1..].ToLowerInvariant(), words.Replace(' ', '_').ToUpperInvariant(), char.ToLowerInvariant(name[0]) + name[1..]);
string Fill(string text) => text.Replace("Example title", title).Replace("Example", name).Replace("EXAMPLE", constant).Replace("example", small);

// Some controllers were there before their views, in a folder of another name.
string? Find(string file) =>
    Directory.GetFiles(Path.Combine(repository, "src"), file, SearchOption.AllDirectories)
        .Select(found => Path.GetRelativePath(repository, found)).FirstOrDefault();
if (Find(name + "Popup.cs") is { } built || Directory.Exists(Path.Combine(repository, built = $"src/Backend/Features/{name}")))
{
    Console.WriteLine($"\nNothing is written: there is {built}.");
    return 1;
}
var folder = Path.GetDirectoryName(Find(name + "Controller.cs")) ?? $"src/Client/Features/{name}";

Console.WriteLine("\nWritten:");
foreach (var file in Directory.GetFiles(template, "*", SearchOption.AllDirectories).Order())
{
    var path = Fill(Path.GetRelativePath(template, file)).Replace($"src/Client/Features/{name}", folder);
    var (target, text) = (Path.Combine(repository, path), Fill(File.ReadAllText(file)));
    Directory.CreateDirectory(Path.GetDirectoryName(target)!);
    if (File.Exists(target)) text = path.EndsWith(".cs") ? Join(File.ReadAllText(target), text) : File.ReadAllText(target) + "\n" + text;
    File.WriteAllText(target, text);
    Console.WriteLine("  " + path);
}
Console.WriteLine($"""

    Look at it:  dotnet run --project tools/Gallery -- Popups/Lobby/{name}Popup
    Test it:     dotnet test tests/Client.Tests --filter {name}Tests
    Next:        its title in the other languages, {folder}/Texts.txt
    """);
return 0;

// Classes that are there get what is new; the others follow them.
static string Join(string before, string text)
{
    foreach (Match type in Regex.Matches(text, @"^public [^\n]*\bclass (\w+)[^\n]*\n\{\n(.*?)^\}\n", RegexOptions.Multiline | RegexOptions.Singleline))
    {
        var there = Regex.Match(before, $@"\bclass {type.Groups[1].Value}\b[^\n]*\n\{{\n");
        before = there.Success ? before.Insert(there.Index + there.Length, type.Groups[2].Value) : before + "\n" + type.Value;
    }
    return before;
}

static string Here([CallerFilePath] string file = "") => Path.GetDirectoryName(file)!;

/// <summary>What the repository has under a name: much was there before its view.</summary>
internal static class Known
{
    private static readonly (string What, string Files, string Pattern)[] kinds_ =
    [
        ("Classes", "*.cs", @"\b(?:class|record|struct|enum|interface) (\w*NAME\w*)"),
        ("Told by the server", "UserGet*.cs", @"\b(\w*NAME\w*)(?=[,;]| =)"),
        ("Stored", "DuzuCache*.cs", @"public static \w+ (\w*NAME\w*)"),
        ("Experiments", "ExperimentNames.cs", @"const string (\w*NAME\w*)"),
        ("Popups", "POPUPS.cs", @"static readonly int (\w*NAME\w*)"),
        ("Texts", "Texts.txt", @"^(\w*NAME\w*)$"),
        ("Statistics", "*.cs", @"CountV2\([^)]*""(\w*NAME\w*)"""),
        ("Sounds", "SOUNDS.cs", @"const string (\w*NAME\w*)"),
    ];

    public static void List(string repository, string name)
    {
        var source = Path.Combine(repository, "src");
        // "LuckyWheels" also finds LUCKY_WHEEL and "lucky-wheel", and "Quests" no request and no question.
        var words = Regex.Matches(name.TrimEnd('s'), "[A-Z][a-z0-9]+").Select(word => word.Value).ToArray();
        var small = string.Join("[_-]?", words.Select(word => word.ToLowerInvariant()));
        var pattern = $"(?:{string.Concat(words)}(?!(?!s)[a-z])|(?<![A-Za-z]){small}(?!(?!s)[a-z])|(?<![A-Z]){small.ToUpperInvariant()}(?!(?!S)[A-Z]))";
        Console.WriteLine($"Known of {name}:");
        var isKnown = false;
        var files = Directory.GetFiles(source, "*", SearchOption.AllDirectories).Where(file => !Regex.IsMatch(file, @"[\\/](bin|obj)[\\/]")).ToArray();
        foreach (var (what, wanted, form) in kinds_)
            Print(what, files.Where(file => System.IO.Enumeration.FileSystemName.MatchesSimpleExpression(wanted, Path.GetFileName(file)))
                .SelectMany(file => Regex.Matches(File.ReadAllText(file), form.Replace("NAME", pattern), RegexOptions.Multiline)
                    .Select(match => match.Groups[1].Value)));
        Print("Art", files.Where(file => file.EndsWith(".svg")).Select(file => Path.GetFileNameWithoutExtension(file)).Where(art => Regex.IsMatch(art, pattern)));
        Print("Views", files.Where(file => file.EndsWith(".xml") && Regex.IsMatch(Path.GetFileName(file), pattern))
            .Select(file => Path.GetRelativePath(source, file)));
        if (!isKnown) Console.WriteLine("  nothing yet");

        void Print(string what, IEnumerable<string> found)
        {
            if (string.Join(", ", found.Distinct().Order()) is not { Length: > 0 } line) return;
            isKnown = true;
            Console.WriteLine($"  {what}: {line}");
        }
    }
}
