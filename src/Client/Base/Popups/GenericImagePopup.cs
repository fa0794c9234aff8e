using System.Numerics;
using SkiaSharp;

namespace Duzu;

/// <summary>A message with a picture. Unlike <see cref="PopUp"/> it keeps what it was filled with when it is shown again.</summary>
public class GenericImagePopup : PopupBase
{
    [Bound] public Button PrimaryButton = null!, SecondaryButton = null!, ContinueButton = null!;
    [Bound] public Picture BodyImage = null!;
    [Bound] private Label titleTxt = null!, bodyTxt = null!;

    public Action? OnPrimaryClicked { get; set; }
    public Action? OnSecondaryClicked { get; set; }

    protected override void OnStarted()
    {
        PrimaryButton.SetClickListener(() => Answer(OnPrimaryClicked));
        SecondaryButton.SetClickListener(() => Answer(OnSecondaryClicked));
        ContinueButton.SetClickListener(() => Answer(OnPrimaryClicked));
        // The popup component hides it.
        if (PopupComponent.CloseButton is { } close) close.Clicked += () => OnSecondaryClicked?.Invoke();
    }

    private void Answer(Action? call)
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_2, SOUNDPOOL.COMMON);
        Log.Tell(call);
        Hide();
    }

    public void ButtonEnabler(bool closeButton, bool primaryButton, bool continueButton, bool imagee)
    {
        PopupComponent.CloseButton?.Object.SetActive(closeButton);
        PrimaryButton.Object.SetActive(primaryButton);
        SecondaryButton.Object.SetActive(primaryButton);
        ContinueButton.Object.SetActive(continueButton);
        PopUp.Arrange(PrimaryButton, SecondaryButton);
        BodyImage.Object.SetActive(imagee);
    }

    public void SetContent(string header, string bodymessage)
    {
        titleTxt.UpdateTextAndRefresh(header);
        bodyTxt.UpdateTextAndRefresh(bodymessage);
    }

    public void SetContentLocalised(string headerID, string bodyMessageID) => SetContentLocalisedWithParams(headerID, bodyMessageID, null, null);

    public void SetContentLocalisedWithParams(string headerID, string bodyMessageID, IReadOnlyDictionary<string, string>? headerArgs,
        IReadOnlyDictionary<string, string>? bodyArgs)
    {
        titleTxt.UpdateTokenAndRefresh(headerID, headerArgs);
        bodyTxt.UpdateTokenAndRefresh(bodyMessageID, bodyArgs);
    }

    /// <summary>Names the buttons by tokens; an empty one leaves its button as it is.</summary>
    public void SetButtonName(string primary, string secondary, string continueName)
    {
        PopUp.SetName(PrimaryButton, primary);
        PopUp.SetName(SecondaryButton, secondary);
        PopUp.SetName(ContinueButton, continueName);
    }

    public void SetButtonNameLocalised(string primaryID, string secondaryID, string continueID) => SetButtonName(primaryID, secondaryID, continueID);

    /// <summary>An emoji is drawn as large as the place for it, anything else in its own size.</summary>
    public void SetImage(SKImage? sprite, bool isEmojiImg)
    {
        if (sprite == null) return;
        BodyImage.Image = sprite;
        if (!isEmojiImg) BodyImage.Frame.Size = new Vector2(sprite.Width, sprite.Height);
    }
}
