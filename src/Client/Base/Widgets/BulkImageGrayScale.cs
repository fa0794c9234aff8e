namespace Duzu;

/// <summary>Takes the colours out of all pictures on its object: the thing can't be had, or does nothing now.</summary>
public sealed class BulkImageGrayScale : Component
{
    public void SetGrayScale(bool isGrayScale)
    {
        foreach (var picture in Object.GetComponentsInChildren<Picture>(true)) picture.Greyscale = isGrayScale;
    }
}
