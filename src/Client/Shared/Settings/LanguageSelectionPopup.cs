/*
 * Makes one card for each entry of LanguageTable.All on creation, and marks the card of the
 * current language at each opening. A press only moves the mark, which selectedCard_ remembers;
 * ConfirmChangeLanguage then hands that language to LanguageManager and hides the popup.
 */
namespace Duzu;

/// <summary>Lists the languages by their own names; the chosen one counts when it is confirmed.</summary>
public sealed class LanguageSelectionPopup : PopupBase, IPopupEnable
{
    [Bound] private LanguageSelectCard languageCard = null!;
    [Bound] private ScrollView Scroller = null!;
    private readonly List<LanguageSelectCard> LanguageCards = [];
    private LanguageSelectCard? selectedCard_;

    protected override void OnCreated()
    {
        foreach (var language in LanguageTable.All)
        {
            var card = Views.Copy(languageCard, languageCard.Object.Parent!);
            card.Language = language;
            card.OnLanguageSelected += SelectLanguage;
            LanguageCards.Add(card);
        }
    }

    public void OnPopupEnable()
    {
        // With no language stored, English counts as the current one, so that its card is marked.
        var current = DuzuCache.Language == Languages.NONE ? Languages.ENGLISH : DuzuCache.Language;
        foreach (var card in LanguageCards) card.SelectCard(card.Language == current);
        selectedCard_ = LanguageCards.Find(c => c.Language == current);
        Scroller.Offset = default;
    }

    private void SelectLanguage(LanguageSelectCard card)
    {
        TW.StatsController.OpenV2("language_" + card.Language, 0);
        SoundManager.Instance.PlayClickSound();
        // A second press on the marked card is still counted and heard, but changes nothing.
        if (card == selectedCard_) return;
        selectedCard_?.SelectCard(false);
        card.SelectCard(true);
        selectedCard_ = card;
    }

    private void ConfirmChangeLanguage()
    {
        if (selectedCard_ == null) return;
        TW.StatsController.CountV2("button", 1, "language", $"{(int)selectedCard_.Language}", $"{selectedCard_.Language}");
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_2, SOUNDPOOL.COMMON);
        // Compared before ChangeLanguage is called, so that it's against the language from before.
        // With NONE stored, confirming English counts as a change too.
        var isOther = selectedCard_.Language != DuzuCache.Language;
        LanguageManager.Instance.ChangeLanguage(selectedCard_.Language, true);
        if (isOther) LoginController.Instance.OnToldAnew();
        Hide();
    }
}
