using Home;

namespace Vantry.Game;

/// <summary>The record of the money tree, whose coins grow by the hour.</summary>
public sealed class YaoQianShuBuildingInfo : BuildingInfo
{
    public YaoQianShuBuildingInfo(MONEY_TREE_INFO server)
        : base(server.BuildItemId, server.ConfigId, server.Level, "", server.Location) => UpdateInfo(server);

    public YaoQianShuBuildingInfo(ItemInfo item)
        : base(item)
    {
        if (item.BuildInfoJson != "")
        {
            UpdateInfo(MONEY_TREE_INFO.Parser.ParseJson(item.BuildInfoJson));
        }
    }

    /// <summary>When the server last counted the coins, and how many there were.</summary>
    public int LastUpdateTime { get; private set; }
    public int LastStorage { get; private set; }

    /// <summary>The coins that grow in an hour, and the most that the tree holds.</summary>
    public int Output { get; private set; }
    public int StorageLimit { get; private set; }

    /// <summary>The total of all coins that the tree has given.</summary>
    public int CopperCoinCumulativeValue { get; private set; }

    public int CurrStorage => HomeRules.MoneyTreeCoins(LastStorage, Output, Now - LastUpdateTime, StorageLimit);
    public bool IsFull => CurrStorage >= StorageLimit;

    /// <summary>How many thirds of the tree are full, from 0 to 3.</summary>
    public int Thirds
    {
        get
        {
            int coins = CurrStorage;
            float third = StorageLimit / 3f;
            if (StorageLimit <= 0 || coins < third)
            {
                return 0;
            }

            if (coins < third * 2)
            {
                return 1;
            }

            return IsFull ? 3 : 2;
        }
    }

    public void UpdateInfo(MONEY_TREE_INFO server)
    {
        SetStorage(server.OldMoneyCount, server.StartAt);
        CopperCoinCumulativeValue = server.MaxCoin;
        RefreshOutputAndStorageLimit();
    }

    /// <summary>Looks for the elf that works at the tree. The server sends it only with the data of the elves.</summary>
    public void FindWorker()
    {
        WorkInBuildElfId = ElfMgr.Instance.AllElfDic.Values.FirstOrDefault(elf => elf.WorkBuildItemId == ItemId)?.ElfServerId ?? "";
        RefreshOutputAndStorageLimit();
    }

    public void SetStorage(int coins, int time)
    {
        LastStorage = coins;
        LastUpdateTime = time;
    }

    public void RefreshOutputAndStorageLimit()
    {
        StorageLimit = HomeRules.MoneyTreeValue(AttrType.YaoQianShuUpperLimit, Bonuses);
        Output = HomeRules.MoneyTreeValue(AttrType.YaoQianShuProduce, Bonuses);
    }

    public void OnCurrencyUpdate(CurrencyUpdateEventArgs e)
    {
        if (e is { CurrencyType: CurrencyType.CopperCoin, addCount: > 0 })
        {
            CopperCoinCumulativeValue += e.addCount;
            GameEntry.Event.Fire(this, YaoQianShuCopperCoinCumulativeValueUpdateEventArgs.Create(CopperCoinCumulativeValue));
        }
    }
}
