namespace Duzu;

/// <summary>A language, and the label that shows its name.</summary>
public sealed record LanguageText(Languages Language, Label text);

/// <summary>A label for each language, with the language's own name. Only one of the labels shows.</summary>
public sealed class LanguageTextList : Component
{
    [Bound] private Label languageName = null!;

    public List<LanguageText> list { get; } = [];

    protected override void OnCreated()
    {
        foreach (var language in LanguageTable.All)
        {
            var name = Views.Copy(languageName, Object);
            name.UpdateTextAndRefresh(LanguageTable.OwnName(language));
            list.Add(new(language, name));
        }
    }

    public void Show(Languages language)
    {
        foreach (var name in list) name.text.Object.SetActive(name.Language == language);
    }
}
