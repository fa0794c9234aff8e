namespace Duzu;

/// <summary>Somebody's code leads to them. Newcomers get a gift for it, as does who has brought them.</summary>
public sealed class SendFriendRequestPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float FocusAfter = .3f;

    [Bound] private RefCodeInputBox refCodeInputBox = null!;
    [Bound] private FriendsCard Found = null!;

    /// <summary>Looked up when the popup opens the next time.</summary>
    internal static string Code { private get; set; } = "";

    private string token_ = "";
    /// <summary>How the two stand to each other, for statistics; empty while nobody is found.</summary>
    private string family = "";

    protected override void OnCreated() => (refCodeInputBox.OnValueChanged, refCodeInputBox.OnSubmit) = (_ => ForgetFound(), Search);

    public void OnPopupEnable()
    {
        Follow(FriendController.Instance.FriendsListChanged, Refresh);
        ForgetFound();
        refCodeInputBox.Open(Code);
        Code = "";
        Schedule(refCodeInputBox.Focus, FocusAfter);
    }

    public void OnPopupDisable()
    {
        CancelAll();
        CountFound("hide");
    }

    private void ForgetFound()
    {
        Found.Object.SetActive(false);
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

    private async Task Search(string code)
    {
        if (code == UserController.GetCurrentUser()?.PromoCode)
        {
            refCodeInputBox.ShowError("ENTER_ANOTHER_REFERRAL_CODE_TEXT");
            return;
        }
        bool IsWanted() => code == refCodeInputBox.Code && PopupComponent.IsActive;
        var answer = await Server.Call<PlayerProfileFetchResponse>("/user/profile", new FindProfile { otherRefCode = code, source = "AddFriendByRefcode" });
        var found = answer is { Success: true, Payload: { profileModel: not null } card } ? card : null;
        // Told together: what comes later would push away what is about to be pressed.
        var hasNoGift = found != null && IsWanted() && PromoController.Instance.CanPlayerEnterPromoCode()
            && !await PromoController.Instance.ClaimPromotionReward(PromotionType.WhatsApp, code);
        // Another code may have been typed meanwhile.
        if (!IsWanted()) return;
        if (found?.profileModel is not { } person)
        {
            refCodeInputBox.ShowError(answer.ErrorCode == NetworkController.RETURN_CODE_HOST_UNREACHABLE
                ? "LIVESERVER_CONNECTION_ISSUE_TEXT"
                : "ENTER_VALID_REFERRAL_CODE_TEXT");
            return;
        }
        if (hasNoGift) refCodeInputBox.ShowError("INVALID_REFERRAL_CODE_TEXT");
        token_ = found.friendRequestAccessToken;
        ShowPerson(new()
        {
            Pid = person.pid, Name = person.name, Snuid = person.snuid, SnAvatarId = person.avatar,
            Level = PlayerLevelsConfig.Shipped.GetLevelForXp(person.xp),
        });
        family = FamilyOf(person.pid);
        CountFound("show");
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
