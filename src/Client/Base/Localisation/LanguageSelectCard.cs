/*
 * Shows a language's own name on a button and reports a click by passing itself to
 * OnLanguageSelected. The click itself marks nothing here: the tick and the button's selected
 * state change together in SelectCard.
 */
namespace Duzu;

/// <summary>A language in the list to choose from.</summary>
public sealed class LanguageSelectCard : Component
{
    [Bound] private SceneObject tickLayer_ = null!;
    private Languages language_;

    public event Action<LanguageSelectCard>? OnLanguageSelected;

    public Languages Language
    {
        get => language_;
        set
        {
            language_ = value;
            GetComponent<Button>()!.Label!.UpdateTextAndRefresh(LanguageTable.OwnName(value));
        }
    }

    protected override void OnCreated() => GetComponent<Button>()!.Clicked += () => OnLanguageSelected?.Invoke(this);

    public void SelectCard(bool selected)
    {
        GetComponent<Button>()!.IsSelected = selected;
        tickLayer_.SetActive(selected);
    }
}
