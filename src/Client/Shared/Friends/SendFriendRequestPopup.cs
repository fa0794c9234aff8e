namespace Duzu;

/// <summary>Finds a player by their code. Newcomers can say, once, that this player has brought them: both get a gift.</summary>
public sealed class SendFriendRequestPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float FocusAfter = .3f;

    [Bound] private RefCodeInputBox refCodeInputBox = null!;
    [Bound] private FriendsCard Found = null!;
    [Bound] private Button ClaimButton = null!;

    /// <summary>The code from a link that has brought the player; it's looked up when the popup opens the next time.</summary>
    internal static string Code { private get => code_.Value; set => code_.Value = value; }
    private static readonly PerSession<string> code_ = new(static () => "");
    /// <summary>The code from the link by which the player has come, for which the gift is claimed at once; empty for none.</summary>
    private string brought_ = "";

    private string token_ = "";
    /// <summary>How the two stand to each other, for statistics; empty while nobody is found.</summary>
    private string family = "";

    protected override void OnCreated() => (refCodeInputBox.OnValueChanged, refCodeInputBox.OnSubmit) = (_ => ForgetFound(), Search);

    public void OnPopupEnable()
    {
        Follow(FriendController.Instance.FriendsListChanged, Refresh);
        TW.StatsController.CountV2("popup", 0, "friends", "show", "search_refcode");
        (brought_, Code) = (Code, "");
        ForgetFound();
        refCodeInputBox.Open(brought_);
        Schedule(refCodeInputBox.Focus, FocusAfter);
    }

    public void OnPopupDisable()
    {
        CancelAll();
        TW.StatsController.CountV2("popup", 0, "friends", "hide", "search_refcode");
        CountFound("hide");
    }

    private void ForgetFound()
    {
        Found.Object.SetActive(false);
        ClaimButton.Object.SetActive(false);
        family = "";
    }

    private void CountFound(string what)
    {
        if (family.Length > 0) TW.StatsController.CountV2("popup", 0, "friends", what, "refsearch_result", family);
    }

    private static string FamilyOf(string pid) => FriendController.People.IsBlocked(pid)
        ? "blocked"
        : FriendRequestService.Instance.GetFriendRequestUIState(pid) switch
        {
            FriendRequestUIState.FriendRequestSent => "request_already_sent",
            FriendRequestUIState.AlreadyFRiends => "already_friend",
            _ => FriendController.Instance.IsFriendLimitReached() ? "limit_reached" : "can_send_request",
        };

    /// <summary>Claims the gift for having been brought by this player. There is only one, and merely looking somebody up doesn't use it.</summary>
    private async Task OnClaim(Button button)
    {
        SoundManager.Instance.PlayClickSound();
        if (Utils.CheckAndShowOfflinePopup()) return;
        var answer = await Utils.SpinUntil(button.Object, PromoController.Instance.ClaimPromotionReward(PromotionType.WhatsApp, refCodeInputBox.Code));
        if (!button.Exists()) return;
        // It can be claimed again only when the server wasn't reached.
        button.Object.SetActive(answer.ErrorCode == NetworkController.RETURN_CODE_HOST_UNREACHABLE && PromoController.Instance.CanPlayerEnterPromoCode());
        if (answer.Success || !Found.Object.ActiveSelf) return;
        refCodeInputBox.ShowError(WhyNoGift(answer));
        refCodeInputBox.HideButton();
    }

    private static string WhyNoGift(ResponsePayload<EarnChipsResponse> answer) => NetworkController.ReasonOf(answer.ErrorCode, PromoController.NoGift);

    private async Task Search(string code)
    {
        TW.StatsController.CountV2("button", 1, "friends", "search_refcode", code);
        if (code == UserController.GetCurrentUser()?.PromoCode)
        {
            refCodeInputBox.ShowError("ENTER_ANOTHER_REFERRAL_CODE_TEXT");
            return;
        }
        bool IsWanted() => code == refCodeInputBox.Code && PopupComponent.IsActive;
        var answer = await Server.Call<PlayerProfileFetchResponse>("/user/profile", new FindProfile { otherRefCode = code, source = "AddFriendByRefcode" });
        var found = answer is { Success: true, Payload: { profileModel: not null } card } ? card : null;
        // Told together: what comes later would push away what is about to be pressed.
        var claims = code.Equals(brought_, StringComparison.OrdinalIgnoreCase);
        var gift = claims && found != null && IsWanted() && PromoController.Instance.CanPlayerEnterPromoCode()
            ? await PromoController.Instance.ClaimPromotionReward(PromotionType.WhatsApp, code)
            : null;
        // Another code may have been typed meanwhile.
        if (!IsWanted()) return;
        if (found?.profileModel is not { } person)
        {
            refCodeInputBox.ShowError(NetworkController.ReasonOf(answer.ErrorCode, "ENTER_VALID_REFERRAL_CODE_TEXT"));
            return;
        }
        if (gift is { Success: false }) refCodeInputBox.ShowError(WhyNoGift(gift));
        token_ = found.friendRequestAccessToken;
        ShowPerson(new()
        {
            Pid = person.pid, Name = person.name, Snuid = person.snuid, SnAvatarId = person.avatar,
            Level = PlayerLevelsConfig.Shipped.GetLevelForXp(person.xp),
        });
        family = FamilyOf(person.pid);
        CountFound("show");
        // The gift that the link has brought was refused, or was never asked for.
        claims &= gift?.ErrorCode != NetworkController.RETURN_CODE_HOST_UNREACHABLE;
        ClaimButton.Object.SetActive(!claims && PromoController.Instance.CanPlayerEnterPromoCode());
    }

    private void Refresh()
    {
        if (Found.Object.ActiveSelf) ShowPerson(Found.Person);
    }

    private void ShowPerson(InvitableFriend person)
    {
        refCodeInputBox.HideButton();
        Found.Object.SetActive(true);
        Found.ShowPerson(person, token_);
    }
}
