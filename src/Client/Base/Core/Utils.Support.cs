using System.Runtime.InteropServices;

namespace Duzu;

public static partial class Utils
{
    private const float SupportToast = 4;

    /// <summary>Begins a mail that tells who asks and on which machine. Many machines have no mail program, and none says so: the address waits in the clipboard.</summary>
    /// <param name="subject">What it is about.</param>
    /// <param name="details">What else helps to answer it.</param>
    public static void SendSupportEmail(string subject = "Contact Us", string details = "")
    {
        SoundManager.Instance.PlayClickSound();
        CopyToClipboard(ConstantsDuzu.SupportEmailAddress);
        PopupController.Instance.ShowToast("SUPPORT_ADDRESS_COPIED", SupportToast, new Dictionary<string, string> { ["MAIL"] = Label.Quote(ConstantsDuzu.SupportEmailAddress) });
        TW.TWSDK.OpenGmailWithContact(ConstantsDuzu.SupportEmailAddress, subject,
            $"User ID - {DuzuCache.Pid} Version - {DuzuCache.ClientVersion} Device - {RuntimeInformation.OSArchitecture} DUID - {DuzuCache.Duid}"
            + $" Install OS - {RuntimeInformation.OSDescription}{details}\n <br> ---- Please write below this line ------");
    }

    /// <summary>Whether an offer or a grant of the server is for this player.</summary>
    public static bool IsUserPassingClientConditions(JSONNode? clientConditions) =>
        ClientConditionsEvaluator.DoesUserMatchAllConditions(ClientConditionsParser.FromJsonNode(clientConditions));
}
