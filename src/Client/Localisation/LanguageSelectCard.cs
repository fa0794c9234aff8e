/*
 * Shows a language's name and a tick, and passes a click on its button to the listeners with the
 * card itself as the argument. The tick changes only through SelectCard, not by the click.
 */
namespace Duzu;

/// <summary>One language in a list of them.</summary>
public sealed class LanguageSelectCard : Component
{
    [Bound] private Label nameText = null!;
    [Bound] private SceneObject tickLayer_ = null!;
    private Languages language_;

    public event Action<LanguageSelectCard>? OnLanguageSelected;

    public Languages Language
    {
        get => language_;
        set
        {
            language_ = value;
            // Set as plain text without a token, so the name stays the same when the language
            // changes.
            nameText.UpdateTextAndRefresh(LanguageTable.OwnName(value));
        }
    }

    protected override void OnCreated() => GetComponent<Button>()!.Clicked += () => OnLanguageSelected?.Invoke(this);

    public void SelectCard(bool selected)
    {
        GetComponent<Looks>()?.Set("selected", selected);
        tickLayer_.SetActive(selected);
    }
}
