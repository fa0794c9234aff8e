namespace Duzu;

public sealed partial class UserController
{
    /// <summary>The server hears that a result was shared: challenges can ask for it.</summary>
    /// <param name="context">Which result.</param>
    public void SendWinResultShare(string context)
    {
        if (Utils.CheckAndShowOfflinePopup()) return;
        var form = new Dictionary<string, string>
        {
            ["access_token"] = user_?.AccessToken ?? "", ["duid"] = DuzuCache.Duid, ["pid"] = user_?.Pid ?? "", ["context"] = context,
        };
        NetworkController.Instance.PostRequestAsync<ResultShareResponse>(Api("/user/tryResultShare"), form, answer =>
        {
            if (!answer.Success) ActionShowGenericPopup.Create("ERROR_POPUP_TITLE", "SHARE_NOT_COUNTED", primaryButtonText: "PRIVACY_OKAY").RunAction();
        });
    }
}

/// <summary>Tasks that it has brought further tell it themselves.</summary>
public sealed class ResultShareResponse;
