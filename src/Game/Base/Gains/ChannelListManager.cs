namespace Vantry.Game;

/// <summary>Leads the player to the places where something can be got. Each of these ways is a row of the channel list.</summary>
public sealed class ChannelListManager : MonoSingLeton<ChannelListManager>
{
    // The way for items that are got where the player already is.
    private const int c_AlreadyThere = 10000;

    private int? m_JumpSerialId;

    /// <summary>Leads along a way like <see cref="JumpUIForm(int, int, int)"/>, and on to its end if that is on another map.</summary>
    public static Action<int, int, int> Follow { get; set; } = static (_, _, _) => { };

    /// <summary>Data for the next form that opens, which then empties this list.</summary>
    public List<int> CurrentListJump { get; } = [];

    /// <summary>The guide that the next form starts.</summary>
    public GuideID CurrentGuideIDJump { get; set; }

    /// <summary>The id of the item that the player is looking for, while the form for it opens; 0 for none.</summary>
    public int SoughtItem { get; private set; }

    /// <summary>The serial id of the form that a jump is opening; null if it isn't loading.</summary>
    public int? m_CurrJumpUIFormSerialId => m_JumpSerialId is { } id && GameEntry.UI.IsLoadingUIForm(id) ? id : null;

    /// <summary>Whether the player can use a way. On a friend's map none can be used.</summary>
    public static bool IsOpen(int id) =>
        !PresentMap.Instance.isFriendMap
        && GameEntry.ConfigTable.Tables.DTChannelList.GetOrDefault(id) is { } way
        && ConditionMgr.Instance.IsMeetCondition(way.UnlockCondition);

    /// <summary>The first chest of the player that may contain the item; 0 if there is none.</summary>
    internal static int FindOwnedChest(int configId) =>
        GameEntry
            .ConfigTable.Tables.GetThing(configId)
            ?.AccessChest?.Find(static chest => UserDataManager.Instance.GetCurrencyOrProps(chest) > 0)
        ?? 0;

    public override void Init() => Scope.Subscribe(OpenUIFormSuccessEventArgs.EventId, OnFormOpened);

    /// <summary>Returns false if the way doesn't exist or is locked. In the latter case the player is told.</summary>
    public bool JumpUIForm(int ID, int itemConfigID, int needCount)
    {
        if (PresentMap.Instance.isFriendMap)
        {
            // A jump closes all forms, also the one with the button that ends the visit.
            TipsForm.ShowMessage(Texts.Get("Tips/HomeFirst"));
            return false;
        }

        return ID switch
        {
            c_AlreadyThere => true,
            Way.Exchange when needCount > 0 => TryOfferExchange(itemConfigID, needCount),
            Way.OpenBox => TryOpenChest(itemConfigID),
            Way.BackToMap => TryShowMap(itemConfigID),
            _ => TryOpenChannel(GameEntry.ConfigTable.Tables.DTChannelList.GetOrDefault(ID), itemConfigID),
        };
    }

    /// <summary>Closes all forms and opens another one. For the main form of a map that isn't needed, because it appears by itself.</summary>
    public void JumpUIForm(UIFormId FormId, object? userData = null) => Jump(FormId, userData, 0, Open);

    private void Jump(UIFormId formId, object? userData, int soughtItem, Action<UIFormId, object?> open)
    {
        SoughtItem = 0;
        GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
        if (formId is not (UIFormId.MergeMainForm or UIFormId.MockMainForm))
        {
            FormOpeners.Open(formId, userData, open);
        }
        else
        {
            int itemOnMap = userData as int? ?? soughtItem;
            if (itemOnMap > 0)
            {
                GameEntry.Event.Fire(this, ShowOnMapEventArgs.Create(itemOnMap));
            }
        }
    }

    private void Open(UIFormId formId, object? userData) => m_JumpSerialId = GameEntry.UI.OpenUIForm(formId, userData);

    private bool TryOpenChannel(DRChannelList? channel, int soughtItem)
    {
        if (channel is not { SceneId: > 0 } and not { JumpInterface.Count: > 0 })
        {
            Log.Error("无跳转链接，请策划配置");
            return false;
        }

        if (!ConditionMgr.Instance.IsMeetCondition(channel.UnlockCondition))
        {
            ConditionMgr.Instance.ShowConditionUnmetTip(channel.UnlockCondition, channel.Name);
            return false;
        }

        int mapId = channel.SceneId ?? 0;
        if (mapId > 0 && mapId != PresentMap.Instance.MapId)
        {
            return FormOpeners.Open(GameEntry.ConfigTable.Tables.DTMapDef[mapId].MainForm, null, Open);
        }

        if (channel.JumpInterface.Count == 0)
        {
            Log.Error("无跳转链接，请策划配置");
            return false;
        }

        if (channel.UnJumpCondition != null && ConditionMgr.Instance.IsMeetCondition(channel.UnJumpCondition))
        {
            TipsForm.ShowMessage(Texts.Get(channel.UnJumpTip));
            return false;
        }

        Jump(
            (UIFormId)channel.JumpInterface[0],
            channel.JumpInterface.Count > 1 ? channel.JumpInterface[1] : null,
            soughtItem,
            (form, data) =>
            {
                // Set only when a form really opens. If the way ended on the map or was refused, any later form would take this data.
                if (!GameEntry.UI.IsOpenOrLoading(form))
                {
                    CurrentListJump.Clear();
                    CurrentListJump.AddRange(channel.JumpInterface.Skip(1));
                    CurrentGuideIDJump = channel.UIFormGuide;
                    SoughtItem = soughtItem;
                    Open(form, data);
                }
            }
        );
        return true;
    }

    private static bool TryOfferExchange(int configId, int needCount)
    {
        var tables = GameEntry.ConfigTable.Tables;
        if (FastBuy.UnitPriceOf(tables, configId) <= 0)
        {
            return false;
        }

        int cost = FastBuy.CostOf(tables, configId, needCount);
        GameEntry.UI.OpenDialog(
            new DialogParams
            {
                ContentMode = DialogContent.Price,
                Title = Texts.Get("UI/DialogForm/Complement/Title"),
                Amount = cost.ToString(CultureInfo.InvariantCulture),
                ItemEntityID = (int)CurrencyType.Diamond,
                Message = Texts.Get(
                    "UI/DialogForm/Complement/Desc",
                    GameResourceMgr.GetResourceName(configId),
                    FastBuy.AmountFor(tables, configId, cost)
                ),
                OnClickConfirm = _ =>
                {
                    if (Prices.EnsureCanPay((int)CurrencyType.Diamond, cost))
                    {
                        ExchangeMgr.Instance.C_FAST_BUY_ITEM(
                            configId,
                            needCount,
                            static () => GameEntry.UI.CloseUIForm(UIFormId.ItemAccessForm)
                        );
                    }
                },
            }
        );
        return true;
    }

    private static bool TryOpenChest(int configId)
    {
        int chest = FindOwnedChest(configId);
        if (chest == 0)
        {
            return false;
        }

        GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
        int mode = ItemAccessManager.Instance.GetMode(chest, 0, needChackChest: true);
        GameEntry.UI.OpenUIForm(UIFormId.ItemAccessForm, new ItemAccessFormParam(chest, mode));
        return true;
    }

    private bool TryShowMap(int soughtItem)
    {
        if (PresentMap.Instance.isFriendMap || PresentMap.Instance.MapId is not (1 or 2))
        {
            return false;
        }

        Jump(UIFormId.MergeMainForm, null, soughtItem, Open);
        return true;
    }

    private void OnFormOpened(object? sender, GameEventArgs args)
    {
        if (((OpenUIFormSuccessEventArgs)args).UIForm.SerialId == m_JumpSerialId)
        {
            m_JumpSerialId = null;
            SoughtItem = 0;
            GameEntry.UIPopupMgr.SetPopupStatus(false);
        }
    }
}
