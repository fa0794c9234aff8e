/*
 * Draws one cross-promotion quest on a card and carries out what its buttons do. CrossPromoView
 * calls Init for each cell it fills, possibly with another quest than before, and Init stores the
 * quest in mInfo and redraws the card's parts from it. A press goes through OnCampaignPressed,
 * which sends internal quests and the others down separate paths, where the quest's state decides
 * what follows. OnHidden ends a viewing by saving its time. A thumbnail may arrive later than the
 * rest, so its callback checks that the card still has the same quest.
 */
using SkiaSharp;

namespace Duzu;

/// <summary>One quest: what to do, what it brings, and the way there.</summary>
public sealed class CrossPromoGameCard : Component
{
    private const string mPathForImages = "crosspromo_images/";
    /// <summary>
    /// Keyed by the whole link and shared by the cards, so a picture in here may be in use on
    /// several at once and no card may dispose it.
    /// </summary>
    private static readonly Dictionary<string, SKImage> pictures_ = [];

    [Bound] private Picture CampaignImage = null!, ribbonSpriteRef = null!, RewardImage = null!;
    [Bound] private Label CampaignTitle = null!, CampaignDescTextCompVal = null!, RewardCountTextComp = null!;
    [Bound] private Button CampaignButton = null!, ItemRewardButton = null!;
    [Bound] private SceneObject RedDot = null!;
    private XPromoQuest mInfo = new();
    /// <summary>
    /// Null when the quest brings nothing that CheckRewardButtons knows; the reward button is
    /// hidden then.
    /// </summary>
    private TokkaraPassReward? reward_;
    /// <summary>The id of the quest that the player sees on the card; null while the card isn't shown.</summary>
    private long? told_;

    private static CrossPromoController Quests => CrossPromoController.Instance;

    /// <summary>
    /// A click on the card itself is passed on to its button, so both run the same handler.
    /// </summary>
    protected override void OnCreated() => GetComponent<Button>()!.Clicked += () => CampaignButton.Click();

    public void Init(XPromoQuest info)
    {
        // This must run before told_ is set. Init may come again for the same quest, and comparing
        // ids counts one viewing once: quest 7 drawn twice sends one event, and another only after
        // OnHidden has cleared told_ or a different quest came between.
        if (info.Internal && info.QuestId != told_) Quests.sendPVIDTrackingEvent("PVID_AD_DIALOG");
        (mInfo, told_) = (info, info.QuestId);
        CampaignTitle.UpdateTextAndRefresh(TextOf(info.TitleLoc));
        CampaignDescTextCompVal.UpdateTextAndRefresh(TextOf(info.DescriptionLoc));
        AssignTagToCampaign();
        downloadAndSetThumbnail();
        CheckRewardButtons();
        UpdateCtaActionButton();
        UpdateRedDot(info.QuestId);
    }

    internal void OnHidden()
    {
        // Hiding can be reported twice, by the popup and by the view being disabled; told_ is null
        // the second time, so nothing is saved.
        if (told_ is { } seen) DuzuCache.SetXPromoLastViewedQuestTimestamp(seen, Clock.UtcNow.ToLocalTime());
        told_ = null;
    }

    private void AssignTagToCampaign()
    {
        ribbonSpriteRef.Object.SetActive(mInfo.SpecialTag != XPromoSpecialTag.NONE);
        // Any tag but HOT_DEAL gets the star; for NONE it is set too, but stays hidden.
        ribbonSpriteRef.Art = mInfo.SpecialTag == XPromoSpecialTag.HOT_DEAL ? "Art/flame" : "Art/star";
    }

    private void UpdateRedDot(long questId) => RedDot.SetActive(Quests.ShouldShowRedDotForQuest(questId));

    /// <summary>
    /// Falls back from the player's language to English, then to an empty text. Only a missing
    /// entry falls through: an empty one is shown as it is.
    /// </summary>
    private static string TextOf(Dictionary<string, string> texts) =>
        texts.GetValueOrDefault($"{DuzuCache.Language}") ?? texts.GetValueOrDefault($"{Languages.ENGLISH}") ?? "";

    /// <summary>
    /// Built-in art and any cached picture are set first, so a reused card drops the last quest's
    /// thumbnail at once. A path ending in pic_1.png is stored as crosspromo_images/pic_1.png; one
    /// ending in a slash has no name, and the built-in art stays.
    /// </summary>
    private void downloadAndSetThumbnail()
    {
        (CampaignImage.Art, CampaignImage.Image) = (mInfo.Internal ? "Art/invite" : "Art/gift", pictures_.GetValueOrDefault(mInfo.ThumbnailLink));
        // It comes from outside: only a plain name becomes part of a path.
        if (CampaignImage.Image != null || !Uri.TryCreate(mInfo.ThumbnailLink, UriKind.Absolute, out var link) || link.Scheme is not ("http" or "https")
            || Path.GetFileName(link.LocalPath) is not { Length: > 0 and <= 100 } name
            || !name.All(c => char.IsAsciiLetterOrDigit(c) || c is '_' or '-' or '.'))
            return;
        // Show may run after the download, when mInfo is already another quest, so it works with
        // these copies.
        var (file, quest) = (DownloadManager.GeneratePath(mPathForImages + name), mInfo);
        if (File.Exists(file))
        {
            Show();
            return;
        }
        var request = DownloadManager.CreateDownloadRequest();
        (request.Url, request.FileDestination, request.Retries) = (mInfo.ThumbnailLink, file, 1);
        request.OnSuccess = _ => Show();
        DownloadManager.Instance.Enqueue(request);

        void Show()
        {
            // Data that can't be decoded gives null, and the built-in art stays.
            if (SKImage.FromEncodedData(file) is not { } picture) return;
            // Kept even if the card has moved on, so that the next card with this link needs no
            // download.
            pictures_[quest.ThumbnailLink] = picture;
            // The card may show another one by now.
            if (this.Exists() && mInfo == quest) CampaignImage.Image = picture;
        }
    }

    /// <summary>Shows the reward, or the first one when there are several.</summary>
    private void CheckRewardButtons()
    {
        // The first match wins, so a quest with 5 cash and 1000 coins shows only the cash.
        reward_ = mInfo.Rewards switch
        {
            { Dice.Length: > 0 } thing => new(TokkaraPassReward.RewardType.dice, thing.Dice, 1),
            { Frame.Length: > 0 } thing => new(TokkaraPassReward.RewardType.frame, thing.Frame, 1),
            { Cash: > 0 } money => new(TokkaraPassReward.RewardType.cash, (int)money.Cash),
            { Coins: > 0 } money => new(TokkaraPassReward.RewardType.coins, (int)money.Coins),
            _ => null,
        };
        ItemRewardButton.Object.SetActive(reward_ != null);
        if (reward_ == null) return;
        var look = RewardRendererHelper.GetRenderValues(reward_);
        (RewardImage.Art, RewardCountTextComp.Text) = (look.Art, look.Text);
    }

    private void UpdateCtaActionButton()
    {
        // The card's own button is switched along with the inner one, because its click is passed
        // on to it.
        CampaignButton.Interactable = GetComponent<Button>()!.Interactable = mInfo.QuestState != XPromoQuestState.REWARDED;
        CampaignButton.Label!.UpdateTokenAndRefresh(getActionButtonTextToken(mInfo.QuestState));
    }

    /// <summary>
    /// Also names the button in the reward preview, so both places say the same. The last case
    /// covers quests not yet started as well as those under way.
    /// </summary>
    private static string getActionButtonTextToken(XPromoQuestState state) => state switch
    {
        XPromoQuestState.COMPLETED => "CHEST_CLAIM_TEXT_TOKEN",
        XPromoQuestState.REWARDED => "CLAIMED_TOKEN",
        XPromoQuestState.UNCONNECTED => "FB_CONNECT",
        _ => "CHEST_CTA_TEXT",
    };

    private Task OnCampaignPressed(Button button)
    {
        SoundManager.Instance.PlayClickSound();
        // The look is saved before the red dot is worked out again, so the controller can take it
        // into account.
        DuzuCache.SetXPromoLastViewedQuestTimestamp(mInfo.QuestId, Clock.UtcNow.ToLocalTime());
        UpdateRedDot(mInfo.QuestId);
        return mInfo.Internal ? OnKorrandIDClick(button) : OnCampaignClick(button);
    }

    /// <summary>
    /// COMPLETED claims the reward and NONE starts the quest on the server, unless the player is
    /// offline. Other states only open the quest's page, since there is nothing to start.
    /// </summary>
    private async Task OnCampaignClick(Button button)
    {
        TW.StatsController.CountV2("button", 1, "cross_promo", "card_clicked", $"{mInfo.QuestId}",
            $"state_{mInfo.QuestState}_{(mInfo.QuestState == XPromoQuestState.COMPLETED ? "claim" : "go")}");
        if (mInfo.QuestState == XPromoQuestState.COMPLETED) await Quests.claimXPromoQuest(button, mInfo.QuestId);
        else if (mInfo.QuestState != XPromoQuestState.NONE) CrossPromoController.OpenPage(mInfo.RefLink);
        else if (!Utils.CheckAndShowOfflinePopup())
        {
            UpdateButtonInteraction(false);
            // The spinner goes away even if the call throws; the exception still reaches the
            // caller.
            try { await Quests.startXPromoQuest(mInfo.QuestId); }
            finally { UpdateButtonInteraction(true); }
        }
    }

    /// <param name="enabled">False while the server is asked.</param>
    private void UpdateButtonInteraction(bool enabled)
    {
        if (enabled) Utils.HideSpinner(CampaignButton.Object);
        else Utils.ShowSpinner(CampaignButton.Object);
        // The label is taken from mInfo again, because the quest's state may have changed during
        // the wait.
        if (enabled) UpdateCtaActionButton();
    }

    /// <summary>
    /// COMPLETED claims the reward and UNCONNECTED begins connecting; in other states the press is
    /// only counted. The offline popup can appear only for UNCONNECTED, as the state is tested
    /// first.
    /// </summary>
    private async Task OnKorrandIDClick(Button button)
    {
        Quests.sendPVIDTrackingEvent(mInfo.QuestState == XPromoQuestState.COMPLETED ? "PVID_BUTTON_CLICKED" : "REWARD_RECEIVED");
        TW.StatsController.CountV2("button", 1, "cross_promo", "card_clicked", "PVIDConnect",
            $"state_{mInfo.QuestState}_{(mInfo.QuestState == XPromoQuestState.COMPLETED ? "claim" : "connect")}");
        if (mInfo.QuestState == XPromoQuestState.COMPLETED) await Quests.claimPVIDReward(button, mInfo.QuestId);
        else if (mInfo.QuestState == XPromoQuestState.UNCONNECTED && !Utils.CheckAndShowOfflinePopup()) Quests.Connect();
    }

    /// <summary>Shows the reward more closely. For an item there is a button that goes on with the quest.</summary>
    private void OnClickRewardImage()
    {
        // Needs reward_ to be set, which holds while the reward button is visible. Without a card
        // for the reward, the handler's own preview is tried instead.
        if (RewardPreviewHandler.CardOf(reward_!) is not { } card)
        {
            RewardPreviewHandler.TryShowPreview(reward_!);
            return;
        }
        SoundManager.Instance.PlayClickSound();
        // The popup's button clicks CampaignButton, so it takes the same path as a press on the
        // card. A collected quest gets no button.
        var buttonData = mInfo.QuestState == XPromoQuestState.REWARDED
            ? null
            : new CustomActionButtonData(CampaignButton.Click, getActionButtonTextToken(mInfo.QuestState));
        ActionShowAssetPreviewPopup.Create(card.type, card.assetId, source: "crosspromo_preview_popup", buttonData: buttonData).RunAction();
    }
}
