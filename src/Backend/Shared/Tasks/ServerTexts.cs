using System.Text.RegularExpressions;

namespace Duzu.Backend.Tasks;

/// <summary>Texts that go out with data. A feature's stand in its Texts.txt, in the form of the client's.</summary>
[Service]
public sealed partial class ServerTexts
{
    private readonly TokenTable table_ = new();

    public ServerTexts()
    {
        var assembly = typeof(ServerTexts).Assembly;
        foreach (var name in assembly.GetManifestResourceNames().Where(name => File().IsMatch(name)))
        {
            using var texts = new StreamReader(assembly.GetManifestResourceStream(name)!);
            table_.Add(texts.ReadToEnd());
        }
    }

    [GeneratedRegex("^texts/.*Texts.txt$")] private static partial Regex File();

    /// <summary>A text by its name, in English where it lacks the language; null when there is no such text.</summary>
    public string? Find(string token, Languages language) => table_.Find(token, language) ?? table_.Find(token, Languages.ENGLISH);

    /// <summary>A table that the client adds to its own: by language and token.</summary>
    public static JSONNode InAllLanguages(IEnumerable<(string Token, Func<Languages, string> Text)> texts)
    {
        var told = JSONNode.Object();
        foreach (var language in LanguageTable.All) told[$"Localized_{language}"] = JSONNode.Object();
        foreach (var (token, text) in texts)
            foreach (var language in LanguageTable.All) told[$"Localized_{language}"][token] = text(language);
        return told;
    }
}
