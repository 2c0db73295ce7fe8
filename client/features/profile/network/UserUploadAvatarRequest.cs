/*
 * Sends a picture as base64 text under a fixed file name, then takes the player's new address from
 * the answer.
 */
using Newtonsoft.Json.Linq;

namespace Source.Network.Endpoints.User;

/// <summary>Gives the player a new picture; everybody sees it at once.</summary>
public sealed class UserUploadAvatarRequest : GenericRequest<BaseResponse>
{
    public const string UserUploadAvatar = "user/uploadAvatar";

    public UserUploadAvatarRequest(string base64Image) : base(UserUploadAvatar)
    {
        AddField("imageName", "usercapture.jpg");
        AddField("imageBase64", base64Image);
    }

    protected override void HandleResponse(BaseResponse answer)
    {
        // If the answer has no text at this path, the player keeps the address he had.
        if (ObjectResponse?.SelectToken("userAvatars.upload.big") is JValue { Value: string address }) App.Instance.Data.User.Avatar = address;
    }
}
