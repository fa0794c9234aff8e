namespace Duzu;

public sealed partial class UserController
{
    /// <summary>The server hears that a result was shared: challenges can ask for it.</summary>
    /// <param name="context">Which result.</param>
    public void SendWinResultShare(string context)
    {
        if (Utils.CheckAndShowOfflinePopup()) return;
        var form = new Dictionary<string, string> { ["access_token"] = user_?.AccessToken ?? "", ["duid"] = DuzuCache.Duid, ["pid"] = user_?.Pid ?? "", ["context"] = context };
        NetworkController.Instance.PostRequestAsync<ResultShareResponse>(Api("/user/tryResultShare"), form, answer =>
        {
            if (!answer.Success) TWLogger.Log($"UserController: sharing {context} wasn't heard");
        });
    }
}

/// <summary>Only its success counts as yet.</summary>
public sealed class ResultShareResponse;
