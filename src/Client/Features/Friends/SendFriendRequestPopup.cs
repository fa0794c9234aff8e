/*
 * Turns a code of seven characters into the card of the player it belongs to. Typing resets the
 * popup and frees the button only at the full length; submitting fetches the profile, claims the
 * gift with the same code if the player may still enter one, and then shows card and warning
 * together. The popup may change during these waits, so the code is compared with the field again
 * before anything is shown. A change in the friends list redraws a card that is on show.
 */
namespace Duzu;

/// <summary>Somebody's code leads to them. Newcomers get a gift for it, as does who has brought them.</summary>
public sealed class SendFriendRequestPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const int CodeLength = 7;
    private const float FocusAfter = .3f;

    [Bound] private TextField codeInput = null!;
    [Bound] private Button submitButton = null!;
    [Bound] private Label incorrectCodeWarning = null!;
    [Bound] private FriendsCard Found = null!;

    /// <summary>Looked up when the popup opens the next time.</summary>
    internal static string Code { private get; set; } = "";

    /// <summary>
    /// Comes with the profile found and goes to the card, also when Refresh redraws it. ResetState
    /// leaves it alone; the next find overwrites it before its card is shown.
    /// </summary>
    private string token_ = "";
    /// <summary>How the two stand to each other, for statistics; empty while nobody is found.</summary>
    private string family = "";

    /// <summary>
    /// What is compared and sent: "ab1 c2de" becomes "AB1C2DE", which has seven characters and can
    /// be submitted.
    /// </summary>
    private string Typed => codeInput.Text.Replace(" ", "").ToUpperInvariant();

    protected override void OnCreated()
    {
        codeInput.Changed += OnCodeChanged;
        // Submitting from the field goes past the button, so the button's state is checked here.
        codeInput.Submitted += _ => { if (submitButton.Interactable) Log.Watch(OnSubmitClicked()); };
    }

    public void OnPopupEnable()
    {
        FriendController.Instance.FriendsListChanged += Refresh;
        // Set silently, with ResetState called by hand below. Code is emptied after use so that a
        // later opening doesn't look it up again, while a complete one is submitted at once.
        codeInput.SetSilently(Code);
        Code = "";
        ResetState();
        if (submitButton.Interactable) Log.Watch(OnSubmitClicked());
        Schedule(codeInput.Focus, FocusAfter);
    }

    public void OnPopupDisable()
    {
        CancelAll();
        if (FriendController.NullableInstance is { } friends) friends.FriendsListChanged -= Refresh;
        CountFound("hide");
    }

    private void OnCodeChanged(string code) => ResetState();

    /// <summary>
    /// Runs on each edit, so a card or warning for the earlier code disappears as soon as the code
    /// differs.
    /// </summary>
    private void ResetState()
    {
        Utils.HideSpinner(submitButton.Object);
        submitButton.Object.SetActive(true);
        submitButton.Interactable = Typed.Length == CodeLength;
        incorrectCodeWarning.Object.SetActive(false);
        Found.Object.SetActive(false);
        family = "";
    }

    private void CountFound(string what)
    {
        if (family.Length > 0) TW.StatsController.CountV2("popup", 0, "friends", what, "refsearch_result", family);
    }

    /// <summary>
    /// A block outranks the request state, and the friend limit matters only when neither a sent
    /// request nor a friendship exists.
    /// </summary>
    private static string FamilyOf(string pid) => FriendController.People.IsBlocked(pid) ? "blocked" : FriendRequestService.Instance.GetFriendRequestUIState(pid) switch
    {
        FriendRequestUIState.FriendRequestSent => "request_already_sent",
        FriendRequestUIState.AlreadyFRiends => "already_friend",
        _ => FriendController.Instance.IsFriendLimitReached() ? "limit_reached" : "can_send_request",
    };

    private async Task OnSubmitClicked()
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        if (Utils.CheckAndShowOfflinePopup()) return;
        // Kept from before the waits, to tell afterwards whether the field still holds the same
        // code.
        var code = Typed;
        // The player's own code is turned down here, without asking the server.
        if (code == UserController.GetCurrentUser()?.PromoCode)
        {
            ShowError("ENTER_ANOTHER_REFERRAL_CODE_TEXT");
            return;
        }
        Utils.ShowSpinner(submitButton.Object);
        var answer = await Server.Call<PlayerProfileFetchResponse>("/user/profile", new FindProfile { otherRefCode = code, source = "AddFriendByRefcode" });
        var found = answer is { Success: true, Payload: { profileModel: not null } card } ? card : null;
        // Told together: what comes later would push away what is about to be pressed.
        var hasNoGift = found != null && code == Typed && PopupComponent.IsActive && PromoController.Instance.CanPlayerEnterPromoCode() && !await PromoController.Instance.ClaimPromotionReward(PromotionType.WhatsApp, code);
        // Another code may have been typed meanwhile.
        if (code != Typed || !PopupComponent.IsActive) return;
        // Must come before the result is shown, since it hides card and warning and empties
        // family.
        ResetState();
        if (found?.profileModel is { } person)
        {
            token_ = found.friendRequestAccessToken;
            ShowPerson(new() { Pid = person.pid, Name = person.name, Snuid = person.snuid, SnAvatarId = person.avatar, Level = PlayerLevelsConfig.Shipped.GetLevelForXp(person.xp) });
            family = FamilyOf(person.pid);
            CountFound("show");
            // True only when the claim was tried and turned down. The card stays beside the
            // warning, as ShowError hides nothing.
            if (hasNoGift) ShowError("INVALID_REFERRAL_CODE_TEXT");
        }
        else ShowError(answer.ErrorCode == NetworkController.RETURN_CODE_HOST_UNREACHABLE ? "LIVESERVER_CONNECTION_ISSUE_TEXT" : "ENTER_VALID_REFERRAL_CODE_TEXT");
    }

    private void ShowError(string token)
    {
        incorrectCodeWarning.Object.SetActive(true);
        incorrectCodeWarning.UpdateTokenAndRefresh(token);
        TW.StatsController.CountV2("popup", 0, "friends", "show", "refsearch_result", "invalid_code");
    }

    private void Refresh()
    {
        // Draws the same person again, so that the card's deeds follow their new state, for
        // instance once a request has been sent.
        if (Found.Object.ActiveSelf) ShowPerson(Found.Person);
    }

    private void ShowPerson(InvitableFriend person)
    {
        // The card takes the button's place until ResetState brings the button back.
        submitButton.Object.SetActive(false);
        Found.Object.SetActive(true);
        Found.ShowPerson(person, token_);
    }
}
