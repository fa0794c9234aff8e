/*
 * Writes the skeleton of a new feature by copying the Template folder into the repository, with
 * the feature's name put into paths and contents alike. It first checks the name, then looks under
 * src for files that would be named the same, and writes only if there are none. It returns 1 when
 * it refuses and 0 when it is done.
 */
using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;

if (args is not [var name] || !Regex.IsMatch(name, "^([A-Z][a-z0-9]+)+$"))
{
    Console.Error.WriteLine("New NAME: writes the skeleton of a feature, such as LuckyWheel.");
    return 1;
}
var repository = Path.GetFullPath(Path.Combine(Here(), "../.."));
var template = Path.Combine(Here(), "Template");

// LuckyWheel becomes "Lucky Wheel", and from that come the title "Lucky wheel", LUCKY_WHEEL and
// luckyWheel.
var words = Regex.Replace(name, "(?<!^)([A-Z])", " $1");
var (title, constant, small) =
    (name[..1] + words[1..].ToLowerInvariant(), words.Replace(' ', '_').ToUpperInvariant(), char.ToLowerInvariant(name[0]) + name[1..]);
// "Example title" has to go first, or the next step would turn it into "LuckyWheel title".
string Fill(string text) => text.Replace("Example title", title).Replace("Example", name).Replace("EXAMPLE", constant).Replace("example", small);

var files = Directory.GetFiles(template, "*", SearchOption.AllDirectories).Order().ToDictionary(file => Fill(Path.GetRelativePath(template, file)));
// Its classes are named like their files.
if (files.Keys.Select(Path.GetFileName).Where(file => file!.StartsWith(name))
    .SelectMany(file => Directory.GetFiles(Path.Combine(repository, "src"), file!, SearchOption.AllDirectories)).FirstOrDefault() is { } built)
{
    Console.Error.WriteLine($"Nothing is written: there is {Path.GetRelativePath(repository, built)}.");
    return 1;
}

Console.WriteLine("Written:");
foreach (var (path, file) in files)
{
    var target = Path.Combine(repository, path);
    Directory.CreateDirectory(Path.GetDirectoryName(target)!);
    File.WriteAllText(target, Fill(File.ReadAllText(file)));
    Console.WriteLine("  " + path);
}
Console.WriteLine($"""

    Look at it:  dotnet run --project tools/Gallery -- Popups/Lobby/{name}Popup
    Test it:     dotnet test tests/Client.Tests --filter {name}Tests
    Next:        its title in the other languages, src/Client/Features/{name}/Texts.txt
    """);
return 0;

// The compiler fills in the path of this source file, so the folders are found from any working
// directory.
static string Here([CallerFilePath] string file = "") => Path.GetDirectoryName(file)!;
