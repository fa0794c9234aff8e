/*
 * Holds the referral programme's smaller views: the prize picture and its banner, the popups that
 * explain, introduce, greet or tell of missing orbs, the list of newly joined friends, and the
 * promo card. They keep little state and ask ReferralController when they're enabled or tapped, so
 * texts and buttons fit that moment. Invite buttons go through its Invites or open the programme's
 * main popup. The introduction also shows by itself, limited by a count in DuzuCache and a flag
 * for the session. FriendsJoinedPopup must be given its people before it's shown, and runs the
 * caller's action after its cards have flown away.
 */
using System.Collections;
using Vantor;

namespace Duzu;

/// <summary>The great prize, as a picture with its name.</summary>
public sealed class PremiumReward : Component
{
    [Bound] private Picture Prize = null!;
    [Bound] private Label PrizeName = null!;

    protected override void OnEnabled() => Show();

    public void Show()
    {
        // Without a premium look, picture and name stay as they are; calling Show again once there
        // is one fills them in.
        if (ReferralController.Instance.Store.PremiumLook is not { } look) return;
        Prize.Art = ReferralStoreController.PictureOf(look);
        PrizeName.UpdateTokenAndRefresh(look.RewardTextName);
    }
}

/// <summary>A banner with the great prize. A tap on it tells how to get it.</summary>
public sealed class PremiumRewardPromo : Component
{
    private void OnRewardClicked()
    {
        // Taps do nothing during the tour, so the info popup can't open in the middle of a step.
        if (ReferralController.Instance.Tour.IsFtueActive()) return;
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "referral", "grandma_premium_reward_banner", "premium_reward");
        ReferralController.Instance.ShowInfoPopup("grandma_premium_reward_banner");
    }
}

/// <summary>Explains how the programme goes.</summary>
public sealed class ReferralInfoPopup : PopupBase, IPopupEnable
{
    [Bound] private SceneObject KnowMoreButton = null!;

    public void OnPopupEnable() => KnowMoreButton.SetActive(ReferralController.Instance.HasHelpVideo);
    private void OnKnowMoreClicked() => ReferralController.Instance.KnowMore("info_popup");
    private void OnInvite() => ReferralController.Instance.Invites.DoInviteAction("info_popup");
}

/// <summary>Tells what waits at the end of the ladder.</summary>
public sealed class BecomeCreatorPopup : PopupBase, IPopupEnable
{
    [Bound] private Label Title = null!;
    [Bound] private SceneObject KnowMoreButton = null!;

    public void OnPopupEnable()
    {
        // The number is the target of the last milestone, or 0 when the config has none.
        Title.UpdateTokenAndRefresh("REFERAL_BECOME_CREATOR", ("NUM", $"{ReferralController.Instance.CreatorTarget}"));
        KnowMoreButton.SetActive(ReferralController.Instance.HasHelpVideo);
    }

    private void OnKnowMoreClicked() => ReferralController.Instance.KnowMore("become_creator");
    private void OnInvite() => ReferralController.Instance.Invites.DoInviteAction("become_creator");
}

/// <summary>Says that something costs more than the player has: friends bring the rest.</summary>
public sealed class InsufficientOrbsPopup : PopupBase
{
    [Bound] private Label Missing = null!;

    /// <summary>
    /// Names one kind of orb only: blue whenever the price has a blue part, otherwise gold. A price
    /// of 50 blue with 20 missing gives the blue text with 20.
    /// </summary>
    public void Init(EconomyOrbs price, long missing) =>
        Missing.UpdateTokenAndRefresh(price.BlueOrbs != 0 ? "REFERRAL_BLUE_MISSING" : "REFERRAL_GOLD_MISSING", ("NUM", $"{missing}"));

    private void OnInvite()
    {
        ReferralController.Instance.Invites.DoInviteAction("insufficient_orbs");
        Hide();
    }
}

/// <summary>Greets whoever has come by a friend's code.</summary>
public sealed class CongratulationPopup : PopupBase
{
    [Bound] private Portrait ProfilePic = null!;
    [Bound] private Label NameText = null!, RewardText = null!;

    public void SetFriendNameAndReward(RefFriendData friend, long rewardCoins)
    {
        ProfilePic.Show(friend.refDataPid, 0);
        NameText.UpdateTokenAndRefresh("REFERRAL_WELCOME_TEXT", ("FRIEND", Label.Quote(friend.refDataName)));
        // The reward line is hidden at 0 coins, so a greeting without a reward shows just the
        // friend.
        RewardText.Object.SetActive(rewardCoins > 0);
        RewardText.UpdateTokenAndRefresh("BANK_REWARD_CHIPS", ("CHIPS", Utils.GetLocaleNumber(rewardCoins)));
    }

    private void OkayFunction()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("popup", 1, "button_continue", "code_breaker");
        Hide();
    }
}

/// <summary>Introduces the programme.</summary>
public sealed class ReferralIntroPopup : PopupBase, IPopupEnable
{
    public void OnPopupEnable()
    {
        TW.StatsController.CountV2("popup", 1, "referral", "intro_popup", "initial_intro");
        // Counts each opening, whatever caused it. ReferralIntroLobbyAutoShow reads this number to
        // know when to stop.
        DuzuCache.IsReferralIntroPopupSeenCount++;
    }

    private void OnCloseClicked() => Leave("close");

    private void Leave(string button)
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "referral", button, "intro_popup");
        Hide();
    }

    private void OnInvite()
    {
        // Closes the introduction first, so that it's told to hide before the programme's popup
        // opens.
        Leave("invite");
        ReferralController.Instance.ShowPopup("intro_popup", PopupTabType.INVITE);
    }
}

/// <summary>Shows the introduction by itself a few times.</summary>
public sealed class ReferralIntroLobbyAutoShow : ILobbyAutoShow
{
    private const int Most = 3;
    /// <summary>
    /// Limits the automatic showing to one per session, besides the limit that the stored count
    /// sets over all sessions.
    /// </summary>
    private readonly PerSession<bool> hasShown_ = new(static () => false);

    private static ReferralController Referral => ReferralController.Instance;

    public int GetPopUpId() => POPUPS.REFERRAL_INTRO_POPUP;
    public int GetPriority() => 60;
    /// <summary>
    /// Stored counts of 0, 1 and 2 still allow a showing, 3 doesn't. The premium look must be known
    /// too.
    /// </summary>
    public bool CanShow() =>
        Referral is { IsFeatureActive: true, Store.PremiumLook: not null } && DuzuCache.IsReferralIntroPopupSeenCount < Most && !hasShown_.Value;
    /// <summary>
    /// A failed attempt leaves the flag as it was, so the popup may be tried again; once true, it
    /// stays true for the session.
    /// </summary>
    public void OnShowComplete(bool shown) => hasShown_.Value |= shown;
}

/// <summary>Shows the friends who have come since the player last collected rewards. Their pictures fly into the button when it's pressed.</summary>
public sealed class FriendsJoinedPopup : PopupBase, IPopupEnable
{
    private const float Gathering = .35f, Apart = .06f, Fading = .25f;
    private const int InRow = 4;
    /// <summary>The heights of the list for one row, for two, and for more. With more, half of the third row is seen.</summary>
    private static readonly float[] heights_ = [266, 540, 680];

    [Bound] private Label Message = null!;
    [Bound] private ScrollView View = null!;
    [Bound] private SceneObject Friends = null!;
    [Bound] private FriendJoin Friend = null!;
    [Bound] private Button ContinueButton = null!;

    private readonly List<FriendJoin> m_friendsJoined = [];
    private Vantor.PlayerInfo[] people_ = [];
    private Action onContinue_ = () => { };

    /// <summary>
    /// Init has to come before ShowPopup, because OnPopupEnable builds the cards from the people it
    /// stores. If no popup can be created, the method returns without calling onContinue.
    /// </summary>
    public static void Show(Vantor.PlayerInfo[] people, Action onContinue)
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.REFERRAL_FRIENDS_JOINED) is not { } popup) return;
        popup.GetComponent<FriendsJoinedPopup>()!.Init(people, onContinue);
        PopupController.Instance.ShowPopup(popup);
    }

    public void Init(Vantor.PlayerInfo[] people, Action onContinue) => (people_, onContinue_) = (people, onContinue);

    public void OnPopupEnable()
    {
        TW.StatsController.CountV2("popup", people_.Length, "referral", "friends_joined");
        Message.UpdateTokenAndRefresh("REFERRAL_NEW_FRIENDS", ("NUM", $"{people_.Length}"));
        // Cards of an earlier opening are removed first, or the same popup enabled twice would
        // list friends twice.
        foreach (var card in m_friendsJoined) card.Object.Destroy();
        m_friendsJoined.Clear();
        foreach (var person in people_)
        {
            m_friendsJoined.Add(Views.Copy(Friend, Friends));
            m_friendsJoined[^1].Init(person);
        }
        // Picks the height by full rows of four: 4 people give 3 / 4 = 0 and 266, 5 give 1 and
        // 540, 9 give 2 and 680. From 13 on the clamp keeps 680, and an empty list gets 266.
        View.GetComponent<LayoutItem>()!.PreferredHeight = heights_[Math.Clamp((people_.Length - 1) / InRow, 0, heights_.Length - 1)];
        ContinueButton.Interactable = true;
    }

    private void OnContinueButtonClick()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", people_.Length, "referral", "continue", "friends_joined");
        // Blocks a second press while the cards fly, which would start the flight and the caller's
        // action twice. OnBack reads the same flag.
        ContinueButton.Interactable = false;
        // Scrolls back to the start before the flight begins.
        View.Offset = default;
        StartRoutine(FlyAway());
    }

    /// <summary>
    /// Back counts as pressing the button, so the caller's action still follows. During the flight
    /// it does nothing, yet true is returned all the same.
    /// </summary>
    public override bool OnBack()
    {
        if (ContinueButton.Interactable) ContinueButton.Click();
        return true;
    }

    private IEnumerator FlyAway()
    {
        var target = ContinueButton.Frame.WorldBounds.Center;
        foreach (var (i, card) in m_friendsJoined.Index()) card.Fly(target, Gathering, i * Apart);
        // Waits past the last landing. With 5 cards the last starts at 0.24 s and lands at 0.59 s,
        // while the wait is 0.35 + 0.30 + 0.25 = 0.90 s.
        yield return Wait.Seconds(Gathering + m_friendsJoined.Count * Apart + Fading);
        Hide();
        // Runs last, after the popup has been told to hide, so whatever the caller opens doesn't
        // compete with it.
        onContinue_();
    }
}

/// <summary>
/// One friend's card in FriendsJoinedPopup, which copies it from a template, fills it through Init
/// and later sends it off with Fly.
/// </summary>
public sealed class FriendJoin : Component
{
    [Bound] private Portrait ProfilePic = null!;
    [Bound] private Label Name = null!;

    public void Init(Vantor.PlayerInfo person)
    {
        // An avatar that isn't a whole number, or is missing, becomes 0.
        ProfilePic.Show(person.Pid, int.TryParse(person.Avatar, out var avatar) ? avatar : 0);
        Name.UpdateTextAndRefresh(person.Name);
    }

    public void Fly(System.Numerics.Vector2 target, float seconds, float delay)
    {
        Name.Object.SetActive(false);
        // Move and scale share duration and delay, so the picture shrinks to nothing just as it
        // reaches the target.
        ProfilePic.Frame.Move(target, seconds).Delay(delay).Ease(Ease.InQuad);
        ProfilePic.Frame.Scale(0, seconds).Delay(delay).Ease(Ease.InQuad);
    }
}

/// <summary>The referral programme's card in the list of friends.</summary>
public sealed class ReferralFeaturePromo : Component
{
    [Bound] private Picture Prize = null!;
    [Bound] private ReddotNotif News = null!;
    [Bound] private Label Note = null!;

    /// <summary>
    /// Also decides whether the lobby entry is there. Refresh relies on it when it takes
    /// PremiumLook as not null.
    /// </summary>
    public static bool IsDue => ReferralController.Instance is { IsFeatureActive: true, Store.PremiumLook: not null };

    protected override void OnEnabled() => Refresh();

    public void Refresh()
    {
        // When the programme isn't due, the card keeps its former contents.
        if (!IsDue) return;
        var news = ReferralController.Instance.GetLobbyToolTipData();
        Prize.Art = ReferralStoreController.PictureOf(ReferralController.Instance.Store.PremiumLook!);
        News.UpdateNum(news.RedDotCount);
        Note.UpdateTokenAndRefresh(TokenOf(news.Type), ("NUM", $"{news.RedDotCount}"));
    }

    /// <summary>
    /// Shared with the lobby entry's news, so both use the same words. With no news the card falls
    /// back to the general promo text.
    /// </summary>
    internal static string TokenOf(LobbyToolTipType news) => news switch
    {
        LobbyToolTipType.NEW_FRIENDS_JOINED => "REFERRAL_NEWS_FRIENDS",
        LobbyToolTipType.COLLECT_REWARDS => "REFERRAL_NEWS_REWARDS",
        LobbyToolTipType.HELP_REFEREE => "REFERRAL_NEWS_TASKS",
        _ => "REFERRAL_PROMO",
    };

    private void OnGoButtonClicked()
    {
        SoundManager.Instance.PlayClickSound();
        // Asks again at the tap, so the tab fits the present news even if the card was filled
        // earlier. Rewards and pending tasks open the tasks, anything else the invitations.
        var isTask = ReferralController.Instance.GetLobbyToolTipData().Type is LobbyToolTipType.COLLECT_REWARDS or LobbyToolTipType.HELP_REFEREE;
        ReferralController.Instance.ShowPopup("friends_screen", isTask ? PopupTabType.TASK : PopupTabType.INVITE);
    }
}
