using System.Globalization;

namespace Duzu;

/// <summary>How the player wants to be seen.</summary>
public sealed partial class UserController
{
    /// <summary>Name, picture or country have changed: when the player has chosen them, and when the server has answered.</summary>
    public News OnPlayerProfileUpdated { get; } = new();

    /// <summary>What the server knows while changes are on their way to it.</summary>
    private (string Name, int Avatar, string Country)? settled_;
    private int changesOnTheirWay_;

    /// <summary>Shown at once; what the server doesn't take is put back.</summary>
    public void ChangePlayerProfile(string name, int avatar, string country)
    {
        if (user_ is not { } model) return;
        var pid = model.Pid;
        changesOnTheirWay_++;
        settled_ ??= (model.Name, model.SnAvatarId, model.Country);
        Show(model, name, avatar, country);
        var form = new Dictionary<string, string>
        {
            ["access_token"] = model.AccessToken, ["pid"] = pid, ["snAvatarName"] = name,
            ["snAvatarId"] = avatar.ToString(CultureInfo.InvariantCulture), ["country"] = country,
        };
        NetworkController.Instance.PostRequestAsync<ChangeProfileResponse>(Api("/user/changePlayerProfile"), form, answer =>
        {
            var isLast = --changesOnTheirWay_ == 0;
            // Another login, or a reload, may have brought another record of the same player.
            if (!IsStill(pid, "profile") || GetCurrentUser() is not { } now)
            {
                if (isLast) settled_ = null;
                return;
            }
            if (answer is { Success: true, Payload: { } profile }) (now.Receipt, settled_) = (profile.rcpt, (profile.name, avatar, profile.country));
            else Toast.Show("SOMETHING_WENT_WRONG");
            // Until the last answer the player sees the last choice.
            if (!isLast || settled_ is not { } known) return;
            settled_ = null;
            Instance.Show(now, known.Name, known.Avatar, known.Country);
        });
    }

    private void Show(UserModel model, string name, int avatar, string country)
    {
        model.SetName(name);
        model.SetSnAvatarId(avatar);
        model.SetCountry(country);
        model.Flush();
        OnPlayerProfileUpdated.Tell();
    }
}
