// Two more waits: for the store's prices, and for nothing but the time that a wait may take.
#pragma once

#include "services/Mobile.h"
#include "services/OperationInspectors.h"

class LoadPricesOperationInspector : public BaseOperationInspector {
    using BaseOperationInspector::BaseOperationInspector;
    void listen() override {
        endOn(_mobile.billingService(), BillingService::PRODUCTS_LOADED, WaitStatus::DONE);
    }
};

class WaitTimeOperationInspector : public BaseOperationInspector {
    using BaseOperationInspector::BaseOperationInspector;
    void listen() override {}
};
