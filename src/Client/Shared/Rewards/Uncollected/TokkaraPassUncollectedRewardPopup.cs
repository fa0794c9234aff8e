using System.Collections;
using static Duzu.TokkaraPassReward;

namespace Duzu;

/// <summary>All that waits to be collected, card beside card, and one button for it.</summary>
public sealed class TokkaraPassUncollectedRewardPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float RewardlayerPositionWithDescription = 372, RewardlayerPositionWithoutDescription = 250, BelowTitle = 20;

    [Bound] private Label title = null!, description = null!;
    [Bound] private SceneObject titleContainer = null!, congratesTitleTemplate = null!, tpTitle = null!, Buttons = null!;
    [Bound] private RewardCards UncollectedRewardViewProxy = null!;
    [Bound] private Button CollectButton = null!;
    [Bound] private GratificationHandler gratificationHandler = null!;

    private static readonly RewardType[] order_ =
    [
        RewardType.coins, RewardType.xp, RewardType.cash, RewardType.CE_POINTS_MODIFIER, RewardType.chest,
        RewardType.xp_booster, RewardType.recover_coins_booster, RewardType.league_point_booster,
        // The other boosters: the first place of each counts.
        .. BoosterKind.All.Select(kind => kind.Reward),
        RewardType.board, RewardType.trail, RewardType.rentedAssets, RewardType.dice, RewardType.frame, RewardType.pawn,
        RewardType.emojiPack, RewardType.voice_pack, RewardType.fragments, RewardType.albumCardPack,
    ];

    private UnCollectedRewardPopupUIOption _unCollectedRewardPopupUIOption = new();
    private Func<Button, Task> OnCollect = static _ => Task.CompletedTask;
    private SceneObject? titleGo;
    private string rewards_ = "";
    private Routine? showing_;

    protected override void OnCreated() => UncollectedRewardViewProxy.Leaving += () => Reveal(false);

    /// <summary>Fills the popup; false when there is nothing to collect.</summary>
    public bool SetUpPopUp(IReadOnlyCollection<TokkaraPassReward> rewards, Func<Button, Task> onCollect, UnCollectedRewardPopupUIOption option)
    {
        (_unCollectedRewardPopupUIOption, OnCollect) = (option, onCollect);
        title.UpdateTokenAndRefresh(option.titleToken);
        description.Object.SetActive(option.descriptionToken.Length > 0);
        if (option.descriptionToken.Length > 0) description.UpdateTokenAndRefresh(option.descriptionToken, option.descriptionArgs);
        titleGo?.Destroy();
        titleGo = option.titleTemplate.Length > 0 ? Views.Create(option.titleTemplate, titleContainer) : null;
        titleGo?.MoveToBack();
        congratesTitleTemplate.SetActive(titleGo == null);
        tpTitle.SetActive(option.showTPIcon);
        PlaceRewardLayer();
        UncollectedRewardViewProxy.SingleCardScale = option.singleCardScale;
        rewards_ = string.Join(',', TokkaraPassReward.GetTypeAndValueString(rewards).Values);
        // What has no card of its own can be collected all the same.
        return UncollectedRewardViewProxy.Show(rewards, PlaceOf)
            || rewards.Count > 0 && UncollectedRewardViewProxy.Show([TokkaraPassReward.Counted("surprise", 1)]);
    }

    /// <summary>The place of a reward in the order: lent things stand together, between those that are to be kept.</summary>
    private static int PlaceOf(TokkaraPassReward reward) =>
        Array.IndexOf(order_, reward.rentedAsset != null ? RewardType.rentedAssets : reward.type) is >= 0 and var place ? place : order_.Length;

    /// <summary>Gives the cards all the room that the title leaves them.</summary>
    private void PlaceRewardLayer()
    {
        var top = titleGo?.Frame is { } own ? -titleContainer.Frame.AnchoredPosition.Y - own.AnchoredPosition.Y + own.Height + BelowTitle
            : _unCollectedRewardPopupUIOption.descriptionToken.Length > 0 ? RewardlayerPositionWithDescription : RewardlayerPositionWithoutDescription;
        var layer = UncollectedRewardViewProxy.Frame;
        layer.OffsetMax = layer.OffsetMax with { Y = -top };
    }

    public void OnPopupEnable()
    {
        CollectButton.Interactable = true;
        showing_ = StartRoutine(Show());
    }

    public void OnPopupDisable()
    {
        showing_?.Stop();
        gratificationHandler.Clear();
        // The celebration had hidden the cards, and may not have come to its end.
        UncollectedRewardViewProxy.Object.SetActive(true);
        UncollectedRewardViewProxy.Show([]);
    }

    private IEnumerator Show()
    {
        if (_unCollectedRewardPopupUIOption.GratificationUIType is var type and not GratificationUIType.NONE)
        {
            Reveal(false);
            UncollectedRewardViewProxy.Object.SetActive(false);
            titleContainer.SetActive(_unCollectedRewardPopupUIOption.useRewardTitleForGratification);
            SoundManager.Instance.PlaySound(type == GratificationUIType.ALBUM_SET ? SOUNDS.REWARDS_GRATIFICATION : SOUNDS.REWARDS_GRATIFICATION_FINAL,
                SOUNDPOOL.COMMON);
            yield return gratificationHandler.PlayGratification($"Gratifications/{type}",
                _unCollectedRewardPopupUIOption.useRewardTitleForGratification ? "" : _unCollectedRewardPopupUIOption.gratificationTitleTemplate);
        }
        Reveal(true);
        UncollectedRewardViewProxy.Object.SetActive(true);
        UncollectedRewardViewProxy.Deal();
        SoundManager.Instance.PlaySound(_unCollectedRewardPopupUIOption.audioName, SOUNDPOOL.COMMON);
    }

    private void Reveal(bool isSeen)
    {
        titleContainer.SetActive(isSeen);
        Buttons.SetActive(isSeen);
    }

    public override bool OnBack()
    {
        if (Buttons.ActiveSelf) Log.Watch(CollectAndGo(CollectButton, onCollectButtonClicked));
        return true;
    }

    private Task onCollectButtonClicked()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "uncollected_rewards", "collect", _unCollectedRewardPopupUIOption.titleToken, rewards_);
        if (_unCollectedRewardPopupUIOption.collectButtonTrackingData is { counter.Length: > 0 } data)
            TW.StatsController.CountV2(data.counter, data.count, data.kingdom ?? "", data.phylum ?? "", data.class_ ?? "", data.family ?? "", data.genus ?? "");
        return OnCollect(CollectButton);
    }
}

/// <summary>What is celebrated before the cards come; each has a view of that name.</summary>
public enum GratificationUIType { NONE = 0, ALBUM_SET = 1, ALBUM_FINAL = 2, SEASON = 3 }

/// <summary>How the popup looks.</summary>
public sealed class UnCollectedRewardPopupUIOption
{
    public string titleToken = "CONGRATULATIONS_TOKEN";
    /// <summary>The token of a text that says why the player gets the rewards; empty for none.</summary>
    public string descriptionToken = "";
    public Dictionary<string, string>? descriptionArgs;
    /// <summary>Whether the rewards come from the season pass, whose ticket stands beside the title.</summary>
    public bool showTPIcon;
    /// <summary>A view in place of the title.</summary>
    public string titleTemplate = "";
    /// <summary>The scale of a card that is alone.</summary>
    public float singleCardScale = 2;
    public string audioName = SOUNDS.EVENT_MILESTONE_REWARD_GRANT;
    public GratificationUIType GratificationUIType;
    /// <summary>A view above the celebration. <see cref="useRewardTitleForGratification"/> shows the title of the rewards there instead.</summary>
    public string gratificationTitleTemplate = "";
    public bool useRewardTitleForGratification;
    /// <summary>The names by which the popup is counted; null for its own.</summary>
    public TrackingData? popupTrackingData;
    /// <summary>What is counted when the player collects.</summary>
    public TrackingData? collectButtonTrackingData;
}

/// <summary>Shows what waits to be collected, when there is something.</summary>
public sealed class ActionShowUncollectedRewardPopup : PopupAction
{
    private IEnumerable<TokkaraPassReward> rewardData_ = [];
    private UnCollectedRewardPopupUIOption uiOption_ = new();
    private Func<Button, Task> onCollect_ = null!;
    private Action? onClosed_;

    /// <param name="rewardData">In any order; what is alike becomes one card.</param>
    /// <param name="uiOption">The popup's texts, looks and sound.</param>
    /// <param name="onCollect">Claims it with the button that it gets: <see cref="Claim.Take"/>.</param>
    /// <param name="onClosed">Called when the player has it, or doesn't want it now.</param>
    public static ActionShowUncollectedRewardPopup Create(IEnumerable<TokkaraPassReward> rewardData, UnCollectedRewardPopupUIOption uiOption,
        Func<Button, Task> onCollect, Action? onClosed = null) =>
        new() { rewardData_ = rewardData, uiOption_ = uiOption, onCollect_ = onCollect, onClosed_ = onClosed };

    public override void Start()
    {
        // Several features may have something at once.
        var isInUse = PopupController.Instance.IsActive(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP);
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP, ensureUnused: isInUse) is not { } popup
            || !popup.GetComponent<TokkaraPassUncollectedRewardPopup>()!.SetUpPopUp([.. rewardData_], onCollect_, uiOption_))
        {
            onClosed_?.Invoke();
            return;
        }
        PopupController.Instance.ShowPopup(popup, statOverride: uiOption_.popupTrackingData, upDateAction: onClosed_);
    }
}
