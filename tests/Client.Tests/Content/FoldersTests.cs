using System.Text.RegularExpressions;

namespace Duzu.Tests.Content;

/// <summary>A feature can be added, changed and thrown away in its folder.</summary>
public sealed partial class FoldersTests
{
    /// <summary>What every feature stands on. Whoever adds a feature doesn't touch it, and it knows none of them.</summary>
    private static readonly HashSet<string> foundation_ =
    [
        "Ads", "Art", "Assets", "Board", "Boosters", "Bundles", "Config", "Core", "EventHub", "EventMultipliers", "Experiments", "Friends", "Game", "GameStart", "Inbox", "Inventory", "Loading", "Lobby", "LocalGameplay", "Localisation", "Login", "Network", "Notifications", "Payments", "Popups",
        "Previews", "Profiles", "Referral", "Result", "Rewards", "Sdk", "Settings", "Sound", "Statistics", "Storage", "Store", "TaskTray", "Theme", "User", "Vantor", "Widgets",
    ];

    /// <summary>Comments and texts name things without using them.</summary>
    [GeneratedRegex(@"//[^\n]*|""(?:[^""\\\n]|\\.)*""")]
    private static partial Regex Unused();

    [GeneratedRegex(@"^(?:(?:public|internal|sealed|abstract|static|partial|readonly) )*(?:class|struct|record struct|record|interface|enum|delegate [\w<>?]+) (\w+)", RegexOptions.Multiline)]
    private static partial Regex Declared();

    [Fact]
    public void No_folder_reaches_into_a_features()
    {
        var files = Sources.Files(".cs").Select(file => (Folder: file.Folder, Name: Path.GetFileName(file.Path), Code: Unused().Replace(File.ReadAllText(file.Path), ""))).ToArray();
        // Partial classes that every folder adds to belong to nobody.
        var homes = files.SelectMany(file => Declared().Matches(file.Code).Select(match => (Type: match.Groups[1].Value, file.Folder))).Distinct()
            .GroupBy(type => type.Type).Where(type => type.Count() == 1).ToDictionary(type => type.Key, type => type.First().Folder);
        var reaches = (from file in files
                       from Match word in Regex.Matches(file.Code, @"(?<![\w.])[A-Z]\w+")
                       where homes.TryGetValue(word.Value, out var home) && home != file.Folder && !foundation_.Contains(home)
                       select $"{file.Folder} uses {word.Value} of {homes[word.Value]}").Distinct().Order(StringComparer.Ordinal).ToArray();

        var known = File.ReadAllLines(Sources.Inside("tests", "Client.Tests", "Content", "FoldersTests.known.txt"));
        Assert.True(!reaches.Except(known).Any(), $"""
            {string.Join('\n', reaches.Except(known))}

            A feature's folder is its own. What it needs of others it hears through LoginSteps, LobbyEntries, LobbySteps, ResultSteps and events of the foundation;
            what several features share goes into a folder of the foundation, such as Rewards or Widgets.
            """);
        Assert.InRange(known.Length, 0, 45);
        Assert.True(!known.Except(reaches).Any(), $"Good: this is no longer so. Take it out of FoldersTests.known.txt, which only gets shorter:\n{string.Join('\n', known.Except(reaches))}");
    }
}
