using System.Globalization;

namespace Duzu;

/// <summary>How the player wants to be seen.</summary>
public sealed partial class UserController
{
    /// <summary>Name, picture or country have changed: when the player has chosen them, and when the server has answered.</summary>
    public event Action? OnPlayerProfileUpdated;

    /// <summary>Shown at once; when the server doesn't take it, everything is as it was.</summary>
    public void ChangePlayerProfile(string name, int avatar, string country)
    {
        if (user_ is not { } model) return;
        var (pid, before) = (model.Pid, (model.Name, model.SnAvatarId, model.Country));
        Show(model, name, avatar, country);
        var form = new Dictionary<string, string>
        {
            ["access_token"] = model.AccessToken, ["pid"] = pid, ["snAvatarName"] = name, ["snAvatarId"] = avatar.ToString(CultureInfo.InvariantCulture), ["country"] = country,
        };
        NetworkController.Instance.PostRequestAsync<ChangeProfileResponse>(Api("/user/changePlayerProfile"), form, answer =>
        {
            // Another login, or a reload, may have brought another record of the same player.
            if (!IsStill(pid, "profile") || GetCurrentUser() is not { } now) return;
            if (answer is { Success: true, Payload: { } profile })
            {
                now.Receipt = profile.rcpt;
                Instance.Show(now, profile.name, avatar, profile.country);
                return;
            }
            Instance.Show(now, before.Name, before.SnAvatarId, before.Country);
            Toast.Show("SOMETHING_WENT_WRONG");
        });
    }

    private void Show(UserModel model, string name, int avatar, string country)
    {
        model.SetName(name);
        model.SetSnAvatarId(avatar);
        model.SetCountry(country);
        model.Flush();
        Log.Tell(OnPlayerProfileUpdated);
    }
}
