namespace Duzu;

/// <summary>How the player wants to be seen.</summary>
public sealed partial class UserController
{
    /// <summary>Name, picture or country have changed: when the player has chosen them, and when the server has agreed.</summary>
    public event Action? OnPlayerProfileUpdated;

    public void ChangePlayerProfile(string name, string id, string country)
    {
        Log.Tell(OnPlayerProfileUpdated);
        var pid = user_?.Pid ?? "";
        var form = new Dictionary<string, string> { ["pid"] = pid, ["snAvatarName"] = name, ["snAvatarId"] = id, ["country"] = country };
        NetworkController.Instance.PostRequestAsync<ChangeProfileResponse>(Api("/user/changePlayerProfile"), form, answer => OnChangePlayerProfile(answer, pid));
    }

    private void OnChangePlayerProfile(ResponsePayload<ChangeProfileResponse> answer, string pid)
    {
        if (!answer.Success || answer.Payload is not { } profile || user_ is not { } model || !IsStill(pid, "profile")) return;
        model.SetCountry(profile.country);
        model.Receipt = profile.rcpt;
        model.SetName(profile.name);
        model.Flush();
        Log.Tell(OnPlayerProfileUpdated);
    }
}
