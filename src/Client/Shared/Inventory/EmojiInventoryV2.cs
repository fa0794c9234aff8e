namespace Duzu;

/// <summary>
/// Puts an emoji into the deck, which the player has at hand in games: it's shown large until the player taps the place that it is to take. A tap beside
/// the deck cancels this.
/// </summary>
public sealed class EmojiInventoryV2 : Component
{
    private const float cardToDeckMoveDuration = .5f, cardToDeckScaleDuration = .25f, Overshoot = 1.2f;
    [Bound] private Picture m_cardToDeck = null!;
    [Bound] private TouchCatcher m_overlay = null!;
    private EmojiDeckView m_emojiDeckView = null!;
    private string m_replaceEmojiId = "";
    private bool m_isCardToDeckAnimating;

    public void Init(EmojiDeckView deck)
    {
        m_emojiDeckView = deck;
        deck.Pressed = OnEmojiReplaceTouchResponse;
    }

    protected override void OnCreated() => m_overlay.Pressed += OnOverlayClicked;

    /// <summary>Shows the emoji deck to players who have one: others have all their emojis at hand in games.</summary>
    public void OnTabSelected() => m_emojiDeckView.Object.SetActive(InventoryController.Instance.IsEligibleForEmojiRevamp());

    public void OnTabDeselected()
    {
        TryCancelEmojiReplaceMode();
        m_emojiDeckView.Object.SetActive(false);
    }

    public void SetUpEmojiDeck()
    {
        if (m_emojiDeckView.Object.IsActive)
            m_emojiDeckView.Refresh(InventoryController.Instance.PlayerEmojiDeck, InventoryController.Instance.emojiDeckSlotCount);
    }

    public void OnEmojiReplaceMode(InventoryCardInfo emoji)
    {
        m_replaceEmojiId = emoji.assetId;
        ShowReplaceModeVisuals();
    }

    private void ShowReplaceModeVisuals()
    {
        Object.SetActive(true);
        StopCardToDeckAnimation();
        (m_cardToDeck.Art, m_cardToDeck.Frame.AnchoredPosition, m_cardToDeck.Frame.Scale) = (ItemArt.Picture("emoji", m_replaceEmojiId), default, new(.5f));
        m_cardToDeck.Frame.Scale(1, cardToDeckScaleDuration).Ease(Ease.OutBack);
        m_emojiDeckView.SetWiggle(true);
    }

    /// <summary>
    /// Puts the chosen emoji in the tapped place of the deck: it flies there while the server is asked, and nothing changes if the server refuses.
    /// </summary>
    private async Task OnEmojiReplaceTouchResponse(InventoryCard card, Button button)
    {
        if (m_replaceEmojiId.Length == 0) card.OnPreviewClicked();
        if (m_replaceEmojiId.Length == 0 || m_isCardToDeckAnimating) return;
        var flight = AnimateCardToDeck(card.Frame);
        if (await InventoryController.Instance.OnEmojiReplace(button, m_replaceEmojiId, card.GetViewName())) await flight;
        ResetEmojiReplaceMode();
    }

    private async Task AnimateCardToDeck(Frame place)
    {
        StopCardToDeckAnimation();
        m_isCardToDeckAnimating = true;
        var size = place.Height / m_cardToDeck.Frame.Height;
        await new Sequence().Append(m_cardToDeck.Frame.Move(place.Position, cardToDeckMoveDuration).Ease(Ease.InOutQuad))
            .Join(m_cardToDeck.Frame.Scale(Overshoot * size, cardToDeckMoveDuration))
            .Append(m_cardToDeck.Frame.Scale(size, cardToDeckScaleDuration)).Target(m_cardToDeck.Frame);
    }

    private void StopCardToDeckAnimation()
    {
        Tweens.Kill(m_cardToDeck.Frame);
        m_isCardToDeckAnimating = false;
    }

    private void OnOverlayClicked()
    {
        if (!m_isCardToDeckAnimating) ResetEmojiReplaceMode();
    }

    /// <returns>Whether the player was replacing an emoji.</returns>
    public bool TryCancelEmojiReplaceMode()
    {
        if (m_replaceEmojiId.Length == 0) return false;
        ResetEmojiReplaceMode();
        return true;
    }

    private void ResetEmojiReplaceMode()
    {
        m_replaceEmojiId = "";
        StopCardToDeckAnimation();
        HideReplaceModeVisuals();
        SetUpEmojiDeck();
    }

    private void HideReplaceModeVisuals()
    {
        Object.SetActive(false);
        m_emojiDeckView.SetWiggle(false);
    }
}

/// <summary>The emojis that the player has at hand in games.</summary>
public sealed class EmojiDeckView : Component
{
    [Bound] private Label m_replaceModeText = null!;
    [Bound] private SceneObject deckCardHolder = null!;
    [Bound] private InventoryCard deckCard = null!;
    private readonly List<InventoryCard> emojiCards_ = [];
    public Func<InventoryCard, Button, Task> Pressed { get; set; } = null!;

    public void Refresh(IReadOnlyList<string> deck, int slotCount)
    {
        while (emojiCards_.Count < slotCount)
        {
            var card = Views.Copy(deckCard, deckCardHolder);
            card.Pressed = button => Pressed(card, button);
            emojiCards_.Add(card);
        }
        for (var i = 0; i < emojiCards_.Count; i++) emojiCards_[i].SetInfo(i < deck.Count ? deck[i] : "");
    }

    /// <summary>Shows by a wiggle that emojis can be replaced now.</summary>
    public void SetWiggle(bool flag)
    {
        foreach (var card in emojiCards_) card.GetComponent<Animator>()!.SetFlag("doWiggle", flag);
        m_replaceModeText.UpdateTokenAndRefresh(flag ? "TAP_TO_REPLACE_TOKEN" : "EMOJI_DECK_TOKEN");
    }
}

/// <summary>One of the emojis at hand, or a free place.</summary>
public sealed class InventoryCard : Component
{
    [Bound] private SceneObject DeckCard = null!, EmptyDeckCard = null!;
    [Bound] private Picture Image1 = null!;
    private string viewName_ = "";
    public Func<Button, Task> Pressed { get; set; } = null!;

    /// <summary>The emoji's id; empty for a free place.</summary>
    public string GetViewName() => viewName_;

    public void SetInfo(string viewName)
    {
        viewName_ = viewName;
        DeckCard.SetActive(viewName.Length > 0);
        EmptyDeckCard.SetActive(viewName.Length == 0);
        if (viewName.Length > 0) ItemArt.Show(Image1, "emoji", viewName);
    }

    public void OnPreviewClicked()
    {
        if (viewName_.Length == 0) return;
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "asset_preview", "emoji", viewName_, "inventory");
        TW.StatsController.CountV2("button", 1, "pack_clicked", "", "emoji", viewName_, viewName_);
        ActionShowAssetPreviewPopup.Create(InventoryCardType.EMOJI, viewName_).RunAction();
    }

    private Task OnPressed(Button button) => Pressed(button);
}
