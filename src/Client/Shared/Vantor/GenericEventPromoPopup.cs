/*
 * Fills an event's invitation from one set of parameters and passes the player's choice back
 * through the callbacks in it. Init has to run before the popup is enabled, because enabling deals
 * out the rewards that Init only stored.
 */
using SkiaSharp;

namespace Duzu;

/// <summary>Invites to an event, with its picture and the rewards for all of it.</summary>
public sealed class GenericEventPromoPopup : PopupBase, IPopupEnable
{
    [Bound] private Picture themeImage = null!;
    [Bound] private Label themeName = null!, descText = null!;
    [Bound] private Button startButtonButton = null!;
    [Bound] private RewardCards finalReward = null!;
    /// <summary>
    /// Never null, so a press before Init finds a start action that does nothing.
    /// </summary>
    private InitParams initParams_ = new();

    public sealed record InitParams
    {
        public SKImage? themeImage { get; init; }
        /// <summary>The name of the text with the event's name.</summary>
        public string themNameToken { get; init; } = "";
        public string descTextToken { get; init; } = "";
        public string startButtonToken { get; init; } = "";
        public Action onStartButtonClick { get; init; } = static () => { };
        public Action? onCloseButtonClick { get; init; }
        public IReadOnlyList<TokkaraPassReward> finalRewardsData { get; init; } = [];
    }

    protected override void OnCreated()
    {
        // Subscribed once; the action is looked up at each press, so a later Init replaces it
        // without adding a second handler.
        startButtonButton.Clicked += () =>
        {
            SoundManager.Instance.PlayClickSound();
            // Hiding comes before the event's action, so whatever that opens follows the request
            // to close this popup.
            Hide();
            initParams_.onStartButtonClick();
        };
    }

    /// <summary>
    /// Only reports the press; it doesn't call Hide itself.
    /// </summary>
    protected override void OnStarted() => PopupComponent.CloseButton!.Clicked += () => initParams_.onCloseButtonClick?.Invoke();

    public void Init(InitParams initParams)
    {
        initParams_ = initParams;
        themeImage.Image = initParams.themeImage;
        themeName.UpdateTokenAndRefresh(initParams.themNameToken);
        descText.UpdateTokenAndRefresh(initParams.descTextToken);
        startButtonButton.Label!.UpdateTokenAndRefresh(initParams.startButtonToken);
    }

    public void OnPopupEnable() => ShowFinalRewards(initParams_.finalRewardsData);

    private void ShowFinalRewards(IReadOnlyList<TokkaraPassReward> rewards)
    {
        // Cards are dealt only if Show returns true for these rewards.
        if (finalReward.Show(rewards)) finalReward.Deal();
    }
}
