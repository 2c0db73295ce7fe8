using Source.AssetManagement.Assets;

namespace Source.Features.Symbols.Components;

/// <summary>A picture of the album: one that the client carries, else one from the web.</summary>
public sealed class AlbumPicture : SkinableImage
{
    private RemoteImage? _web;

    public void Show(string address, string url)
    {
        bool isCarried = AssetManager.DoesAddressableExist(address);
        this.Picture(isCarried ? address : "");
        _web?.SceneObject.SetActive(!isCarried);
        if (isCarried) return;
        if (_web == null)
        {
            _web = new SceneObject("web", SceneObject).AddComponent<RemoteImage>();
            (_web.applyNativeSize, _web.KeepAspect, _web.HitTarget) = (false, true, false);
            _web.Box.StretchToParent();
        }
        _ = _web.LoadUrl(url);
    }
}
