/*
 * Shows uncollected rewards as cards and passes the collect button to the caller's callback.
 * ActionShowUncollectedRewardPopup.Start obtains a popup, fills it through SetUpPopUp and shows it
 * only if that made at least one card. OnPopupEnable then places the cards and lets them grow in
 * one after another. Fly sends them off to the purse, and OnPopupDisable destroys them. The list
 * cards_ is shared by all these steps, so it must be filled before the popup is enabled.
 */
namespace Duzu;

/// <summary>All that waits to be collected, card beside card, and one button for it.</summary>
public sealed class TokkaraPassUncollectedRewardPopup : PopupBase, IPopupEnable, IPopupDisable, IRewardCards
{
    private const float Dealing = .04f, TurnTime = .28f, Largest = 1.3f;

    [Bound] private Label Title = null!, Description = null!;
    [Bound] private SceneObject Head = null!, Plate = null!, Buttons = null!;
    [Bound] private Frame Cards = null!;
    [Bound] private Button Card = null!, CollectButton = null!;

    /// <summary>
    /// Each reward stays paired with its card, because the flight needs both: what it is and where
    /// it starts.
    /// </summary>
    private readonly List<(TokkaraPassReward Reward, Button Card)> cards_ = [];
    private UnCollectedRewardPopupUIOption option_ = new();
    private Func<Button, Task> onCollect_ = static _ => Task.CompletedTask;
    /// <summary>
    /// Created from the option's template and owned by this popup; null while the ordinary title
    /// plate is used.
    /// </summary>
    private SceneObject? titleGo_;

    /// <summary>False when there is nothing to collect.</summary>
    public bool SetUpPopUp(IEnumerable<TokkaraPassReward> rewards, Func<Button, Task> onCollect, UnCollectedRewardPopupUIOption option)
    {
        // Cards and title of an earlier set-up have to go first, or the new ones would be added to
        // them.
        Clear();
        (option_, onCollect_) = (option, onCollect);
        // Merging leaves some kinds out, so even a list with rewards in it can end with no card
        // and a result of false.
        foreach (var reward in TokkaraPassReward.MergeRewards(rewards))
        {
            var card = Views.Copy(Card, Cards.Object);
            card.Object.GetComponentInChildren<GenericRewardIconCard>()!.SetReward(reward);
            card.Clicked += () => RewardPreviewHandler.TryShowPreview(reward);
            cards_.Add((reward, card));
        }
        Title.UpdateTokenAndRefresh(option.titleToken);
        Description.Object.SetActive(option.descriptionToken.Length > 0);
        if (option.descriptionToken.Length > 0) Description.UpdateTokenAndRefresh(option.descriptionToken, option.descriptionArgs);
        // The plate and the custom title exclude each other: a template hides the plate and is
        // created under Head instead.
        Plate.SetActive(option.titleTemplate.Length == 0);
        if (option.titleTemplate.Length > 0) titleGo_ = Views.Create(option.titleTemplate, Head);
        return cards_.Count > 0;
    }

    private void Clear()
    {
        foreach (var (_, card) in cards_) card.Object.Destroy();
        cards_.Clear();
        titleGo_?.Destroy();
        titleGo_ = null;
    }

    public void OnPopupEnable()
    {
        // Fly hides these two, so they are switched on again in case the popup is shown once more.
        foreach (var part in new[] { Head, Buttons }) part.SetActive(true);
        CollectButton.Interactable = true;
        // Has to run before the loop below, which reads each card's scale as the size to grow to
        // and then sets it to zero.
        Arrange();
        for (var i = 0; i < cards_.Count; i++)
        {
            var card = cards_[i].Card.Frame;
            var scale = card.Scale;
            card.Scale = default;
            // Each card starts .04 seconds after the one before it, so the third waits .08
            // seconds.
            card.Scale(scale, TurnTime).Ease(Ease.OutBack).Delay(i * Dealing).CompleteWhenStopped();
        }
        SoundManager.Instance.PlaySound(option_.audioName, SOUNDPOOL.COMMON);
    }

    public void OnPopupDisable() => Clear();

    protected override void OnRectChanged() => Arrange();

    private void Arrange()
    {
        // A lone card uses the scale from the option, 2 by default; with two or more the value
        // passed is 1.3.
        var homes = CardRows.Arrange(cards_.Count, Cards.Size, Card.Frame.Size, cards_.Count == 1 ? option_.singleCardScale : Largest);
        for (var i = 0; i < cards_.Count; i++)
        {
            var card = cards_[i].Card.Frame;
            // Running tweens are stopped before the new place and scale are set, since they would
            // otherwise go on changing the card.
            Tweens.Kill(card.Object);
            (card.LocalPosition, card.Scale) = (homes[i].Place, new(homes[i].Scale));
        }
    }

    private Task OnCollect()
    {
        SoundManager.Instance.PlayClickSound();
        return onCollect_(CollectButton);
    }

    /// <summary>
    /// The flight is given the cards' frames before they start to shrink. The task ends with the
    /// flight; the shrinking is not awaited.
    /// </summary>
    async Task IRewardCards.Fly(Purse.Arrival arrival)
    {
        foreach (var part in new[] { Head, Buttons }) part.SetActive(false);
        var flight = PurseFlight.Start(arrival, PopupComponent, [.. cards_.Select(one => PurseFlight.Cargo.Of(one.Reward, one.Card.Frame))]);
        foreach (var (_, card) in cards_) _ = card.Frame.Scale(0, TurnTime).Ease(Ease.InBack);
        await flight;
    }
}

/// <summary>How the popup looks.</summary>
public sealed class UnCollectedRewardPopupUIOption
{
    public string titleToken = "CONGRATULATIONS_TOKEN";
    /// <summary>Why the player gets it; without it nothing is said.</summary>
    public string descriptionToken = "";
    public Dictionary<string, string>? descriptionArgs;
    /// <summary>A view in place of the title.</summary>
    public string titleTemplate = "";
    /// <summary>Of a card that is alone.</summary>
    public float singleCardScale = 2;
    public string audioName = SOUNDS.EVENT_MILESTONE_REWARD_GRANT;
}

/// <summary>Shows what waits to be collected, when there is something.</summary>
public sealed class ActionShowUncollectedRewardPopup : PopupAction
{
    private IEnumerable<TokkaraPassReward> rewardData_ = [];
    private UnCollectedRewardPopupUIOption uiOption_ = new();
    /// <summary>
    /// Has no usable default, so actions are to be made through Create, which sets it.
    /// </summary>
    private Func<Button, Task> onCollect_ = null!;

    /// <param name="rewardData">In any order; what is alike becomes one card.</param>
    /// <param name="uiOption">Its words and its sound.</param>
    /// <param name="onCollect">Claims it with the button that it gets: <see cref="Claim.Take"/>.</param>
    public static ActionShowUncollectedRewardPopup Create(IEnumerable<TokkaraPassReward> rewardData, UnCollectedRewardPopupUIOption uiOption, Func<Button, Task> onCollect) =>
        new() { rewardData_ = rewardData, uiOption_ = uiOption, onCollect_ = onCollect };

    public override void Start()
    {
        // Several features may have something at once.
        var isInUse = PopupController.Instance.IsActive(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP);
        // When the popup is already active, an unused one is asked for, so that the cards on
        // display are not replaced. Without a popup or without cards, nothing is shown.
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP, ensureUnused: isInUse) is not { } popup
            || !popup.GetComponent<TokkaraPassUncollectedRewardPopup>()!.SetUpPopUp(rewardData_, onCollect_, uiOption_)) return;
        PopupController.Instance.ShowPopup(popup);
    }
}
