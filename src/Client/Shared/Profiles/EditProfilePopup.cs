/*
 * Edits a draft of the player's name, picture and country, and sends all three together on saving.
 * OnCreated builds the picture cards once; OnPopupEnable resets the draft from the current user
 * each time the popup opens. Mark brings the cards in line with the draft, and has to run after
 * changes that don't come from a tap on an open card. A locked picture goes through ShowAd and,
 * after the clip, Borrow.
 */
using System.Globalization;

namespace Duzu;

/// <summary>Name, picture and country, as the others see them. Nothing changes before it is saved.</summary>
public sealed class EditProfilePopup : PopupBase, IPopupEnable
{
    [Bound] private TextField PlayerNameLabel = null!;
    [Bound] private Label CountryLabel = null!;
    [Bound] private CountryFlag CountryIcon = null!;
    [Bound] private AvatarSelectCard AvatarSelectCardTemplate = null!;
    [Bound] private Button SaveButton = null!;
    private static readonly string own_ = $"{ChangeProfile.OwnPicture}";
    /// <summary>
    /// The card for the player's own picture is first, and OnPopupEnable relies on that place.
    /// </summary>
    private readonly List<AvatarSelectCard> avatars_ = [];
    /// <summary>
    /// The draft. The avatar is kept as the text of a number, to compare it with card ids; SaveUser
    /// parses it back.
    /// </summary>
    private string currentCountry = "", currentAvatar = "";

    protected override void OnCreated()
    {
        PlayerNameLabel.Changed += OnNameChanged;
        // Own picture first, then those for clips, then the rest in their configured order. With 1
        // and 3 free and 2 for a clip, the cards are own, 2, 1, 3.
        foreach (var id in ConfigurationController.Instance.AvatarConfiguration.AvatarData.OrderByDescending(avatar => avatar.fromAd)
            .Select(avatar => avatar.avatarId).Prepend(own_))
        {
            var card = Views.Copy(AvatarSelectCardTemplate, AvatarSelectCardTemplate.Object.Parent!);
            card.Setup(id, OnAvatarClicked);
            avatars_.Add(card);
        }
    }

    public void OnPopupEnable()
    {
        if (UserController.GetCurrentUser() is not { } user) return;
        DuzuCache.CustomProfileNotifSeen = true;
        PlayerNameLabel.SetSilently(Utils.IsOfflineRandomName(user.Name) ? "" : user.Name);
        // Filling the field silently raises no change, so the button is set here.
        SaveButton.Interactable = IsRight(PlayerNameLabel.Text);
        SetCountry(user.Country);
        // Not awaited, yet the card is shown or hidden before the call returns, as that happens
        // ahead of its first await. The next statement reads that state; only the image arrives
        // later.
        Log.Watch(avatars_[0].ShowOwn(user.Pid));
        // Who never chose a picture has been given one.
        currentAvatar = user.SnAvatarId == ChangeProfile.OwnPicture && avatars_[0].Object.ActiveSelf
            ? own_
            : Portrait.NumberOf(user.Pid, user.SnAvatarId).ToString(CultureInfo.InvariantCulture);
        // What was looked at the last time, and not saved, is forgotten.
        Mark();
    }

    private void Mark()
    {
        var forClips = ConfigurationController.Instance.AvatarConfiguration.AvatarData.Where(avatar => avatar.fromAd)
            .Select(avatar => avatar.avatarId).ToHashSet();
        foreach (var avatar in avatars_)
        {
            // Selects silently, so marking a card doesn't count as a tap on it.
            avatar.Select(avatar.Id == currentAvatar);
            if (!forClips.Contains(avatar.Id)) continue;
            // The picture in the draft is never locked, even when its time is over. The next line
            // likewise keeps it visible for players whose variant, 1 for example, hides the other
            // pictures for clips.
            avatar.IsLocked = UserController.GetCurrentUser()!.CheckCustomProfileTimerExpired(avatar.Id) && avatar.Id != currentAvatar;
            avatar.Object.SetActive(avatar.Id == currentAvatar || ExperimentController.Variant(ExperimentNames.DUZU_CUSTOM_PROFILE) > 1);
        }
    }

    /// <summary>
    /// Serves both the opening of the popup and the answer of CountrySelectPopup, and changes only
    /// the draft.
    /// </summary>
    private void SetCountry(string country)
    {
        TW.StatsController.CountV2("avatar", 1, "select", country, "country");
        currentCountry = country;
        var home = CountriesConfiguration.Shipped.GetCountryById(country);
        CountryLabel.UpdateTokenAndRefresh(home.Token);
        CountryIcon.Show(home);
    }

    private void OnNameChanged(string name)
    {
        TW.StatsController.CountV2("avatar", 1, "nameSelect");
        SaveButton.Interactable = IsRight(name);
    }

    /// <summary>Whether a name can be saved. The player's present one always can, so that guests may change their picture alone.</summary>
    private static bool IsRight(string name) => PlayerNames.IsFree(PlayerNames.Clean(name)) || name.Length > 0 && name == UserController.GetCurrentUser()?.Name;

    private void OnAvatarClicked(AvatarSelectCard card)
    {
        SoundManager.Instance.PlayClickSound();
        if (card.IsLocked)
        {
            // The tap has already switched the locked card on; this puts the mark back on the
            // picture in the draft until the clip is watched.
            Mark();
            ShowAd(card);
            return;
        }
        TW.StatsController.CountV2("avatar", 1, "select", card.Id, "avatar");
        currentAvatar = card.Id;
    }

    private void ShowAd(AvatarSelectCard card)
    {
        TW.StatsController.CountV2("button", 1, "avatar_ad_watch", card.Id);
        if (Utils.CheckAndShowOfflinePopup()) return;
        if (AdsController.Instance.IsVideoAvailable(AdsController.RewardedPlacements.CUSTOM_PROFILE))
            AdsController.Instance.ShowRewardedVideo(AdsController.RewardedPlacements.CUSTOM_PROFILE, new() { [LentAvatarsLogin.Parameter] = card.Id },
                () => Borrow(card));
        else
        {
            TW.StatsController.CountV2("ads", 1, "ads_unavailable", "EditProfilePopup-ShowAd");
            ActionShowGenericPopup.Create("VIDEO_OVER", AdsController.Instance.ReasonForNone(AdsController.RewardedPlacements.CUSTOM_PROFILE),
                primaryButtonText: "PRIVACY_OKAY").RunAction();
        }
    }

    /// <summary>Chooses a picture that the server has lent: from now on it can be saved.</summary>
    private void Borrow(AvatarSelectCard card)
    {
        // The loan is recorded before the check below, so it holds even if the popup was closed
        // during the clip. Only the draft and the congratulation need an open popup.
        UserController.GetCurrentUser()?.GrantCustomProfile(card.Id);
        DuzuCache.ShouldCheckProfileAdExpiry = true;
        if (!this.Exists() || !Object.IsActive) return;
        currentAvatar = card.Id;
        Mark();
        ActionShowGenericPopup.Create("CONGRATULATIONS_TOKEN", "CONGRATULATION_AVATAR_TOKEN", primaryButtonText: "PRIVACY_OKAY").RunAction();
    }

    private void OpenCountryPopup()
    {
        SoundManager.Instance.PlayClickSound();
        PopupController.Instance.CreateAndGetPopupAsync(POPUPS.COUNTRY_SELECT_POPUP, popup =>
        {
            popup?.GetComponent<CountrySelectPopup>()?.Choose(currentCountry, SetCountry);
            PopupController.Instance.ShowPopup(popup);
        });
    }

    private void SaveUser()
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_2, SOUNDPOOL.COMMON);
        TW.StatsController.CountV2("avatar", 1, currentAvatar, currentCountry);
        var name = PlayerNames.Clean(PlayerNameLabel.Text);
        // What was entered waits until it can be saved.
        if (Utils.CheckAndShowOfflinePopup()) return;
        // A name with nothing left after cleaning sends no change, and the popup just closes.
        if (name.Length > 0) UserController.Instance.ChangePlayerProfile(name, int.Parse(currentAvatar, CultureInfo.InvariantCulture), currentCountry);
        Hide();
    }
}
