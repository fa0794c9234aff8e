namespace Duzu;

/// <summary>How the player wants to be seen.</summary>
public sealed partial class UserController
{
    /// <summary>Told when what others see of the player has changed: when they have chosen it, when the server has answered, and with each medal.</summary>
    public News OnPlayerProfileUpdated { get; } = new();

    /// <summary>The last choice, until it's on its way to the server.</summary>
    private (string Name, int Avatar, string Country)? wanted_;
    private bool isTellingProfile_;

    /// <summary>Changes name, picture and country. It's shown at once; what the server doesn't take is put back.</summary>
    public void ChangePlayerProfile(string name, int avatar, string country)
    {
        if (user_ is not { } model) return;
        var known = (model.Name, model.SnAvatarId, model.Country);
        Show(model, name, avatar, country);
        wanted_ = (name, avatar, country);
        if (!isTellingProfile_) Log.Watch(TellProfile(known));
    }

    /// <summary>Tells the server of the choices, one after the other: an earlier one that is put again must not come after the last.</summary>
    /// <param name="known">What the server has until it takes another.</param>
    private async Task TellProfile((string Name, int Avatar, string Country) known)
    {
        isTellingProfile_ = true;
        // After a lost answer nobody knows whether the server has taken the choice.
        var isSure = true;
        try
        {
            while (wanted_ is { } choice)
            {
                wanted_ = null;
                var answer = await Server.Call<ChangeProfileResponse>("/user/changePlayerProfile", Describe(isSure ? known : null, choice));
                // Another login, or a reload, may have brought another record of the same player.
                var now = GetCurrentUser()!;
                isSure = answer.Success;
                if (answer is { Success: true, Payload: { } profile }) (now.Receipt, known) = (profile.rcpt, (profile.name, choice.Avatar, profile.country));
                else Toast.Show(answer.Reason);
                // While a newer choice waits to be sent, the player keeps seeing that one.
                if (wanted_ == null) Instance.Show(now, known.Name, known.Avatar, known.Country);
            }
        }
        finally { isTellingProfile_ = false; }
    }

    private static ChangeProfile Describe((string Name, int Avatar, string Country)? known, (string Name, int Avatar, string Country) choice) => new()
    {
        snAvatarName = choice.Name, snAvatarId = choice.Avatar, country = choice.Country,
        oldName = known?.Name, oldAvatar = known?.Avatar, oldCountry = known?.Country,
    };

    private void Show(UserModel model, string name, int avatar, string country)
    {
        model.SetName(name);
        model.SetSnAvatarId(avatar);
        model.SetCountry(country);
        model.Flush();
        OnPlayerProfileUpdated.Tell();
    }
}
