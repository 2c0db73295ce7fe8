/*
 * Takes a picture from the file dialog to the upload. SelectCropUpload lets the player pick a
 * file, reads it and opens the crop scene with the photo and the wanted size. Upload cuts the
 * given square, encodes it as Base64 and sends it. Failures are logged or told to the player in
 * his language.
 */
using Source.Network.Endpoints.User;

namespace Source.Features.Profile.Components;

/// <summary>The player chooses a picture, cuts out his face, and everybody sees it.</summary>
public static class AvatarImageUpload
{
    private const string Cropper = "profile/scenes/crop";
    /// <summary>Cameras like large letters, and not every system takes both for the same.</summary>
    private const string Endings = "png;jpg;jpeg;webp;gif;bmp;PNG;JPG;JPEG";
    private const int Quality = 75;

    /// <summary>
    /// Static, so one open choice blocks further ones from whichever component they come.
    /// </summary>
    private static bool _isChoosing;

    public static async void SelectCropUpload(int maxSquareSize)
    {
        if (_isChoosing) return;
        _isChoosing = true;
        // Declared outside the try so that the catch can tell the steps apart: still null means
        // the dialog failed, otherwise the reading did.
        string? path = null;
        try
        {
            path = await FileDialog.PickAsync(App.Instance.Localization.GetTranslatedText("profile.choose"), Endings);
            // No path means that nothing was chosen, which is no error and is not reported.
            if (path == null) return;
            // Reading runs on a worker thread so that a large picture does not hold up the caller.
            if (await Task.Run(() => Photo.Read(path)) is { } photo)
                App.Instance.Scenes.ShowPopupScene(Cropper, new SceneParameter { ["photo"] = photo, ["size"] = maxSquareSize });
            else Fail("Couldn't load texture from native path: " + path, "profile.no_picture");
        }
        catch (Exception e)
        {
            if (path == null) Fail("The system shows no file dialog: " + e.Message, "profile.no_dialog");
            else Fail("Couldn't load texture from native path: " + path, "profile.no_picture");
        }
        finally
        {
            // Also runs after the early return and after an exception; otherwise no picture could
            // be chosen again.
            _isChoosing = false;
        }
    }

    private static void Fail(string text, string slug)
    {
        Log.Error(text);
        Tell(slug);
    }

    private static void Tell(string slug) => App.Instance?.ShowError(App.Instance.Localization.GetTranslatedText(slug), null, "");

    /// <summary>The player looks as he did before.</summary>
    internal static void TellFailure() => Tell("profile.not_saved");

    public static void Upload(Photo photo, float left, float top, float side, int size) =>
        new UserUploadAvatarRequest(Convert.ToBase64String(photo.CutSquare(left, top, side, size, Quality))).Request(null, _ => TellFailure());
}

/// <summary>Begins the choice of a new picture.</summary>
public sealed class ImageUpload : Component
{
    private const int Size = 185;

    public void PickImage() => AvatarImageUpload.SelectCropUpload(Size);
}
