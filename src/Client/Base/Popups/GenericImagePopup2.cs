using Duzu.Art;

namespace Duzu;

/// <summary>The message with pictures in its head and title too, all chosen by name.</summary>
public sealed class GenericImagePopup2 : GenericImagePopup
{
    [Bound] private Picture headImage = null!, titleImage = null!;
    [Bound] private Label bodyText = null!;

    /// <summary>Sets the pictures by name. An empty name leaves a picture as it is, an unknown one empties it.</summary>
    public void InitializeImages(string bodyImageSprite, string headImageSprite, string titleImageSprite)
    {
        Set(BodyImage, bodyImageSprite);
        Set(headImage, headImageSprite);
        Set(titleImage, titleImageSprite);
    }

    private static void Set(Picture picture, string name)
    {
        if (name.Length > 0) picture.Art = GetSprite(name) ?? "";
    }

    public static string? GetSprite(string name) => Pictures.Named(name);

    public void SetBodyText(string token, IReadOnlyDictionary<string, string>? args) => bodyText.UpdateTokenAndRefresh(token, args);
}
