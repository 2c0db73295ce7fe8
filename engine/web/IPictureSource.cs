namespace Engine;

/// <summary>Where the pictures of a page come from.</summary>
internal interface IPictureSource : IDisposable
{
    void Resize(int width, int height);

    /// <summary>The player did something: for a moment the page draws as fast as it can, so that he sees the answer sooner.</summary>
    void Hurry();

    /// <summary>Lets the page go on drawing although nobody wants to see it.</summary>
    void Skip();

    /// <summary>Called in each of the client's frames while the page shows: gives its newest picture, if there is a new one, and asks for the next.</summary>
    bool TryTake(out Texture? picture);
}
