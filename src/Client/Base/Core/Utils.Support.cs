using System.Runtime.InteropServices;

namespace Duzu;

public static partial class Utils
{
    private const float SupportToast = 4;

    /// <summary>
    /// Begins a mail to the support that tells who asks and on which machine. The address is copied to the clipboard, too: many machines have no mail
    /// program, and none says so.
    /// </summary>
    /// <param name="subject">What it is about.</param>
    /// <param name="details">What else helps to answer it.</param>
    /// <param name="request">What the player is asked to write.</param>
    public static void SendSupportEmail(string subject = "Contact Us", string details = "", string request = "Please write below this line",
        string address = ConstantsDuzu.SupportEmailAddress)
    {
        SoundManager.Instance.PlayClickSound();
        CopyToClipboard(address);
        PopupController.Instance.ShowToast("SUPPORT_ADDRESS_COPIED", SupportToast, new Dictionary<string, string> { ["MAIL"] = Label.Quote(address) });
        TW.TWSDK.OpenGmailWithContact(address, subject,
            $"User ID - {DuzuCache.Pid} Version - {DuzuCache.ClientVersion} Device - {RuntimeInformation.OSArchitecture} DUID - {DuzuCache.Duid}"
            + $" Install OS - {RuntimeInformation.OSDescription}{details}\n <br> ---- {request} ------");
    }

    /// <summary>Whether an offer or a grant of the server is for this player.</summary>
    public static bool IsUserPassingClientConditions(JSONNode? clientConditions) =>
        ClientConditionsEvaluator.DoesUserMatchAllConditions(ClientConditionsParser.FromJsonNode(clientConditions));
}
